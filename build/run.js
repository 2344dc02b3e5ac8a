// Runs a TypeScript module of this project as a command: node build/run.js <module> [arguments]
import { resolve } from 'node:path'
import { runnerImport } from 'vite'

const [module] = process.argv.splice(2, 1)
await runnerImport(resolve(module), { logLevel: 'error', resolve: { alias: { '@': resolve('src') } } })
