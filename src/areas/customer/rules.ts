/*
 * Small shared rules for customer pages: the address of a customer, the check of a permission, and
 * whether a label is fixed.
 */
import type { Flag, Id } from '@/common/api'
import type { PermissionGroup } from '@/common/api/customer'
import { isOff } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'

declare module '@/platform/events' {
  interface AppEvents {
    add_custom: []
  }
}

export const customerAddress = (id: Id, tab?: 'info' | 'leida') =>
  pageAddress('/pages_sub/me/relation/customer', { id, ...(tab && { tab }) })

/**
 * Groups or lists that are missing grant nothing, and a listed code counts only while its `state`
 * is truthy.
 */
export const hasRight = (
  groups: PermissionGroup[] | null | undefined,
  right: 'addShopUser' | 'depositStoreCard',
) => !!groups?.some(({ list }) => list?.some(({ code, state }) => code === right && state))

/** The label cannot be removed. One that doesn't say can. */
export const isFixed = ({ editable }: { editable?: Flag }) => isOff(editable)
