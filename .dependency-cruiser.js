// Who may import whom. `npm run check` fails on a breach.

/** The layers of the app. Each uses itself and those to its right. */
const layers = ['pages', 'features', 'components', 'common', 'kit']

const upward = layers.slice(1).map((layer, above) => ({
  name: `${layer}-import-downward-only`,
  comment: `app/${layer}/ may not use app/${layers.slice(0, above + 1).join('/ or app/')}/. Move what both need down.`,
  from: { path: `^app/${layer}/` },
  to: { path: `^app/(${layers.slice(0, above + 1).join('|')})/` },
}))

const apart = [
  {
    name: 'pages-are-routes',
    comment: 'app/pages/ holds one file a route. What pages are made of lies in app/features/.',
    from: { path: '^app/pages/' },
    to: { path: '^app/pages/' },
  },
  {
    name: 'app-stands-alone',
    comment: 'app/ may use contract/ only. Ask the server by a call.',
    from: { path: '^app/' },
    to: { path: '^(server|desk|tests|scripts)/' },
  },
  {
    name: 'server-stands-alone',
    comment: 'server/ may use contract/ only.',
    from: { path: '^server/' },
    to: { path: '^(app|desk|tests|scripts)/' },
  },
  {
    name: 'contract-uses-nothing',
    comment: 'contract/ is what all agree on, so it may use no other folder.',
    from: { path: '^contract/' },
    to: { path: '^(app|server|desk|tests|scripts)/' },
  },
  {
    name: 'desk-uses-the-kit',
    comment: 'desk/ may use app/kit/, app/routes.ts and contract/ only.',
    from: { path: '^desk/' },
    to: { path: '^(app|server|tests|scripts)/', pathNot: '^app/(kit/|routes[.]ts$)' },
  },
  {
    name: 'entry-is-the-top',
    comment: 'app/main.ts and app/App.vue start the app; nothing in it may use them.',
    from: { path: '^app/', pathNot: '^app/main[.]ts$' },
    to: { path: '^app/(main[.]ts|App[.]vue)$' },
  },
]

const sound = [
  {
    name: 'features-in-one-direction',
    comment: 'These features use one another in a circle. Move what they share into one below them.',
    scope: 'folder',
    from: { path: '^app/features/([^/]+)' },
    to: { path: '^app/features/', pathNot: '^app/features/$1(/|$)', circular: true },
  },
  {
    name: 'no-circles',
    comment: 'These files use one another in a circle. Move what they share into a file below them.',
    from: {},
    to: { circular: true },
  },
  {
    name: 'no-missing-files',
    comment: 'There is no such file.',
    from: {},
    to: { couldNotResolve: true, path: '^([.]|@/|#contract/)' },
  },
]

export default {
  forbidden: [...upward, ...apart, ...sound].map((rule) => ({ severity: 'error', ...rule })),
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'default'] },
  },
}
