import type { Area } from '../endpoint'
import { home } from './home'

export const areas: Area = { ...home }
