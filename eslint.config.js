import angular from 'angular-eslint';
import boundaries from 'eslint-plugin-boundaries';
import tseslint from 'typescript-eslint';

/** Top down: a layer may import itself and those after it. Feature folders do not know each other. */
const FEATURES = ['crm', 'stores', 'salesforce', 'specifications'];
const BELOW = ['visits', 'ui', 'background', 'services', 'sync', 'data', 'core', 'platform'];
const layers = [
  ['app', [...FEATURES, ...BELOW]],
  ...FEATURES.map(name => [name, BELOW]),
  ...BELOW.map((name, index) => [name, BELOW.slice(index + 1)]),
];

export default tseslint.config(
  { ignores: ['www/', 'out/', 'node_modules/', '.angular/', 'android/', 'ios/'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { boundaries },
    settings: {
      'import/resolver': { typescript: { project: 'tsconfig.spec.json' } },
      'boundaries/elements': layers.map(([type]) => ({ type, pattern: `src/${type}` })),
    },
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      'no-restricted-syntax': [
        'error',
        { selector: 'Program > :not(ImportDeclaration) ~ ImportDeclaration', message: 'Imports come first.' },
      ],
    },
  },
  {
    files: ['src/**/*.ts', 'tests/**/*.ts', 'backend/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: ['src/**/*.ts'],
    // The list of events names payloads of every layer; it holds types only.
    ignores: ['src/**/*.spec.ts', 'src/testing/**', 'src/core/event-payloads.ts'],
    rules: {
      'boundaries/dependencies': [
        'error',
        {
          default: 'disallow',
          policies: layers.map(([from, below]) => ({
            from: { element: { type: from } },
            allow: { to: { element: { type: [from, ...below] } } },
          })),
        },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/platform/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              group: ['@capacitor*', '@capacitor*/**', '@capgo/**'],
              message: 'Devices are reached through src/platform.',
            },
          ],
        },
      ],
    },
  },
  { files: ['**/*.html'], extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility] },
);
