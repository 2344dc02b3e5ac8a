import { useBuyerActions } from './buyer'
import { useContactActions } from './contact'
import { useCourierActions } from './courier'
import type { Desk } from './desk'
import { type PaySheet, usePayAction } from './pay'
import { useSellerActions } from './seller'

/** All that the buttons of an order set off. Each takes the order as it is viewed. */
export const useOrderActions = (desk: Desk, sheet: () => PaySheet | null) => ({
  pay: usePayAction(desk, sheet),
  ...useBuyerActions(desk),
  ...useSellerActions(desk),
  ...useCourierActions(desk),
  ...useContactActions(),
})

export type OrderActions = ReturnType<typeof useOrderActions>
export type ActionName = keyof OrderActions
