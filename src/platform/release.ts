import { version } from '../../package.json'

/** Which app this is. */
export const release = { version, channel: '' }
