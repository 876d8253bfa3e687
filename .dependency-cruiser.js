// Who may import whom. `npm run check` fails on a breach.

/** The layers of app and server. Each uses itself and those below it; folders that share a line are apart. */
const layers = {
  app: ['pages', 'features', 'components', 'common', 'kit'],
  server: [
    // Who asks the rules: phones, by calls or over sockets, and the sample world.
    'calls|sockets|seed',
    'outside',
    'rules',
    'audio|shop',
    // By `phones` rules let phones know of something.
    'media|phones',
    'tables',
  ],
}

/** What lies right under server/ for all its layers. The other files there start the server and join its parts. */
const ground =
  '^server/(answer|clock|database|facts|limits|log|queries|serve|sessions|settings|textTable|thisMachine|webServer)[.]ts$'

/** They try a rule in a whole world, with samples and sockets. */
const serverTests = '^server/.*[.]test[.]ts$'

const downward = Object.entries(layers).flatMap(([root, floors]) =>
  floors.map((layer, place) => ({
    name: `${root}-imports-point-down`,
    comment: `Imports in ${root}/ point down: ${floors.join(' → ')}. Move what both files need down.`,
    from: { path: `^${root}/(${layer})/`, pathNot: serverTests },
    to: { path: `^${root}/(${floors.slice(0, place + 1).join('|')})/`, pathNot: `^${root}/$1/` },
  })),
)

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
  {
    name: 'server-entry-is-the-top',
    comment:
      'This file starts the server or joins its parts, so none of them may use it. Move what is needed into a folder, or, if it needs no rule itself, name it in `ground`.',
    from: { path: '^server/[^/]+/', pathNot: serverTests },
    to: { path: '^server/[^/]+$', pathNot: ground },
  },
  {
    name: 'ground-uses-no-layer',
    comment: 'All layers of the server use this file, so it may use none but server/tables/.',
    from: { path: ground },
    to: { path: '^server/', pathNot: [ground, '^server/tables/'] },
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
  forbidden: [...downward, ...apart, ...sound].map((rule) => ({ severity: 'error', ...rule })),
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'default'] },
  },
}
