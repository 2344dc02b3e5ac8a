/*
 * Searches the tenants' serialized data for media addresses and expects a fresh world to read
 * each, listing those that fail.
 */
import { expect, test } from 'vitest'
import { readMedia } from './media'
import { tenants } from './tenants'
import { createWorld } from './world'

test('every picture of a company, its goods and its pages can be drawn', () => {
  const named = JSON.stringify(tenants).match(/\/media\/[^"\\)]+/g) ?? []
  const world = createWorld()
  expect([...new Set(named)].filter((address) => !readMedia(world, address))).toEqual([])
})
