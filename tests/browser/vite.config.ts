import { defineConfig, mergeConfig, type UserConfig } from 'vite'
import shared from '../../vite.config.ts'

/** A real build serves one company. These serve the one that the phone names. */
const anyCompany = {
  // With the stand-ins that customers don't get.
  mode: 'test',
  define: { 'import.meta.env.VITE_PLATFORM_CODE': 'globalThis.platformCode' },
}

const parts: Record<string, UserConfig> = {
  app: anyCompany,
  gallery: { ...anyCompany, build: { rolldownOptions: { input: 'gallery.html' } } },
  // The app's own storage of logins, with which a phone is signed in.
  credentials: {
    publicDir: false,
    build: { lib: { entry: 'src/platform/credentials.ts', formats: ['es'], fileName: 'credentials' } },
  },
}

export default defineConfig(() => mergeConfig(shared, parts[process.env.PART ?? 'app'] ?? {}))
