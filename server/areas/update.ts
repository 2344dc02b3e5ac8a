/*
 * Answers the app's query for the newest release with the version in package.json, whatever
 * platform or version the caller names.
 */
import { version } from '../../package.json'
import { type Area, endpoint, oneOf, text } from '../endpoint'

export const endpoints: Area = {
  /** The newest app package. */
  'GET /api/app/version': endpoint({
    login: 'optional',
    params: { platform: oneOf('android', 'ios'), version: text(/^\d+(\.\d+)*$/) },
    answer: () => ({ latest: { version, url: '', note: '' } }),
  }),
}
