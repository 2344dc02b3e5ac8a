import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { compileEarly } from './build/compileEarly.ts'
import { early } from './build/early.ts'
import { checkFileGroups, fileGroup } from './build/fileGroups.ts'
import { iconFont } from './build/icons/plugin.ts'
import { rpx } from './build/rpx.ts'
import { warmUp } from './build/warmUp.ts'
import { wholeImports } from './build/wholeImports.ts'
import { developmentServer } from './server/plugin.ts'
import { LongestFirst } from './tests/support/longestFirst.ts'

/** What lies around each `import()`, and what the first request needs: `early.ts` can't wait for more. */
const first = fileGroup(
  'first',
  {
    platform: 'importWhole http credentials device release',
    'common/ajax': 'request',
    'common/config': 'server',
  },
  ['preload-helper', 'package\\.json'],
)

/** A release seldom changes it, and the browser compiles two files side by side. */
const framework = { name: 'framework', test: /\/node_modules\/(@vue|vue|pinia)\// }

/**
 * What every start needs, and what nearly every page draws, comes in one file: a request costs a phone more than one
 * of these weighs. The first module stays outside: it waits for this file.
 */
const start = fileGroup('start', {
  start: 'App.vue ahead fills lifecycle routes windows',
  common: 'createServices policyHeader.ts',
  'common/ajax': 'options.ts',
  'common/filters': 'time.ts count.ts index.ts',
  'components/action': 'outside',
  'components/dialog': 'cModal lateDialog vModal topModal',
  'components/display': 'progressBar figureCells',
  'components/form': 'vSearch vTick tickMark',
  'components/list': 'scrollRow reveal',
  'components/media': 'vPicture qunavt',
  'components/page': 'load.ts vWaiting vLoad vOpenapp bottomBar floatButton barMore',
  'components/tabs': 'vTab.',
  'components/text': 'vPrice vTag oldPrice',
  'components/time': 'countdown events',
  'areas/account': 'vAuth',
  'areas/activity': 'blockReport',
  'areas/content': 'lessons',
  'areas/coupon': 'coupon.ts',
  'areas/goods': 'cover goodsModal goodsList goodsRecommend',
  'areas/review': 'reviewStars',
  'areas/share': 'poster/base',
})

/** What the page of a goods needs beside it, in two files that other pages share. */
const sale = fileGroup('sale', {
  common: 'market/',
  'areas/goods': 'getGoodsDetail marketDetail sellingShop saleUnits',
})
const share = fileGroup('share', { 'areas/share': 'vShare poster/' })

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    iconFont(),
    developmentServer(),
    compileEarly(),
    warmUp(),
    wholeImports(),
    early(),
    checkFileGroups(),
  ],
  base: './',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Looking through all files for what they import would take the development server longer than the rest.
  // A package that isn't listed is still found, with a reload, when a page first needs it.
  optimizeDeps: {
    entries: [],
    holdUntilCrawlEnd: false,
    include: [
      'barcode-detector/ponyfill',
      'dompurify',
      'hls.js',
      'leaflet',
      'mpegts.js',
      'pinia',
      'qr',
      'uplot',
      'vant/es/image-preview',
      'vant/es/popup',
      'vant/es/swipe-cell',
      'vue',
    ],
  },
  css: { postcss: { plugins: [rpx()] } },
  build: {
    target: ['chrome92', 'safari15'],
    reportCompressedSize: false,
    rolldownOptions: {
      output: { codeSplitting: { groups: [first, framework, start, sale, share] } },
    },
  },
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          environment: 'happy-dom',
          // A phone, and no desk.
          environmentOptions: { happyDOM: { settings: { navigator: { maxTouchPoints: 5 } } } },
          include: [
            'src/**/*.test.ts',
            'server/**/*.test.ts',
            'build/**/*.test.ts',
            'tests/support/*.test.ts',
          ],
          pool: 'vmThreads',
          // A single worker would run all files in one context, where a mock meets the next file.
          maxWorkers: Math.max(availableParallelism() - 1, 2),
          // Projects with other numbers of workers run one after the other.
          sequence: { groupOrder: 1 },
          setupFiles: 'tests/support/patience.ts',
          testTimeout: 30000,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          environment: 'node',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          testTimeout: 120000,
          hookTimeout: 60000,
          maxConcurrency: 2,
          // Where nobody watches, a test gets a second try, which the report names. An error in the app gets none.
          retry: process.env.CI ? 1 : 0,
          // A busy machine can take longer than Vitest's one second.
          expect: { poll: { timeout: 20000 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'hard-use',
          environment: 'node',
          include: ['tests/hardUse/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          testTimeout: 1800000,
          hookTimeout: 60000,
        },
      },
      {
        extends: true,
        test: {
          name: 'bench',
          environment: 'node',
          include: ['bench/**/*.bench.ts'],
          globalSetup: 'tests/browser/setup.ts',
          // A measurement has the machine to itself.
          fileParallelism: false,
          testTimeout: 600000,
        },
      },
    ],
  },
})
