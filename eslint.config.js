/*
 * Sets what ESLint demands of the whole project: the recommended JavaScript, TypeScript and Vue
 * rules, with project rules on top. Where several entries match a file, the later one wins, so
 * prettier's entry must follow the presets whose formatting rules it turns off. The syntax bans
 * are selectors over the parsed code, kept in lists that the entries below combine.
 */
import js from '@eslint/js'
import prettier from 'eslint-config-prettier/flat'
import vue from 'eslint-plugin-vue'
import { defineConfig, globalIgnores } from 'eslint/config'
import ts from 'typescript-eslint'

const silentCatch = 'An empty catch hides a failure. Act on it, or let it rise.'
/**
 * The first matches `catch {}`, the second `.catch(() => {})`. A comment within the braces doesn't
 * help, as it is no statement; `.catch(() => null)` passes, as it has no block.
 */
const silentCatches = [
  { selector: 'CatchClause > BlockStatement[body.length=0]', message: silentCatch },
  {
    selector: 'CallExpression[callee.property.name="catch"] > :function > BlockStatement[body.length=0]',
    message: silentCatch,
  },
]

const phoneTime = 'A phone may be set wrong. What time it is tell `now()` and `today()` of app/kit/clock.ts.'
/**
 * `new Date()` and `Date.now() / 1000` are reported, while `new Date(time)` and `Date.now() -
 * start` pass.
 */
const phoneTimes = [
  { selector: 'NewExpression[callee.name="Date"][arguments.length=0]', message: phoneTime },
  {
    selector: 'BinaryExpression[operator="/"] > CallExpression[callee.property.name="now"]',
    message: phoneTime,
  },
]

export default defineConfig(
  globalIgnores(['dist/', '.data/', 'app/static/']),
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
  prettier,
  {
    linterOptions: { reportUnusedDisableDirectives: 'error' },
    rules: {
      eqeqeq: 'error',
      'no-restricted-syntax': ['error', ...silentCatches],
      'no-undef': 'off', // the type check knows better
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
      'vue/component-api-style': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
    },
  },
  {
    files: ['app/**'],
    ignores: ['**/*.test.ts', 'app/kit/clock.ts'],
    rules: { 'no-restricted-syntax': ['error', ...silentCatches, ...phoneTimes] },
  },
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    // A promise that nobody awaits loses its failure. `void` says that this is meant. The rule needs types, and for
    // each component TypeScript would begin anew: minutes for all of them.
    files: ['**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: {
      '@typescript-eslint/no-floating-promises': [
        'error',
        { allowForKnownSafeCalls: [{ from: 'file', name: 'visit' }] },
      ],
    },
  },
)
