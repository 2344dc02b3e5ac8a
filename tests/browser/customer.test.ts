import { expect } from 'vitest'
import { fill, press, reads, sentTo, tap } from './hands'
import { test } from './phone'
