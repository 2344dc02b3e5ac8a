/*
 * Merges the endpoint tables of the areas into the single table that is exported. Keys are a
 * method and a path; if two areas declare the same one, the later spread silently replaces the
 * earlier, so a new area needs keys of its own.
 */
import type { Area } from '../endpoint'
import { account } from './account'
import { address } from './address'
import { cart } from './cart'
import { common } from './common'
import { contact } from './contact'
import { coupon } from './coupon'
import { dealer } from './dealer'
import { funds } from './funds'
import { goods } from './goods'
import { home } from './home'
import { invitation } from './invitation'
import { login } from './login'
import { personal } from './me'
import { member } from './member'
import { recommender } from './recommender'
import { regions } from './regions'
import { user } from './user'

export const areas: Area = {
  ...account,
  ...address,
  ...cart,
  ...common,
  ...contact,
  ...coupon,
  ...dealer,
  ...funds,
  ...goods,
  ...home,
  ...invitation,
  ...login,
  ...member,
  ...personal,
  ...recommender,
  ...regions,
  ...user,
}
