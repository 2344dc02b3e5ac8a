import { loginKey, TOKEN, writeRequest } from '@/common/ajax/request'
import { productUrl, userAgent } from '@/common/config/server'
import { credentials } from '@/platform/credentials'
import { device } from '@/platform/device'
import { sendAhead } from '@/platform/http'
import { release } from '@/platform/release'

const company = import.meta.env.VITE_PLATFORM_CODE

/** Whether the link may lead to another configuration. One that users share names its company, which is mostly this. */
const leadsElsewhere = (link: string) =>
  /(templateId|scene)(=|%3D)/.test(link) ||
  [...link.matchAll(/header(?:=|%3D)([^&%]*)/g)].some(([, named]) => named !== company)

async function askConfig() {
  const asker = {
    CONFIG: { ua: userAgent(device.system(), release), host: '', getBaseUrl: productUrl },
    store: { companyCode: company },
  }
  const request = writeRequest(asker, '/api/app/config/template', {}, {})
  await credentials.open()
  const token = credentials.get(loginKey(company))
  if (token) request.headers[TOKEN] = token
  sendAhead(request)
}

const { hash } = window.location
const isGoods = /goods(\/|%2F)detail/.test(hash)
const isHome = /^(#\/pages\/(index|guide).*)?$/.test(hash)
// A reload goes on with its launch, and a test build may ask another server.
const isOwn = !leadsElsewhere(hash) && !window.history.state && import.meta.env.VITE_ONLINE !== 'false'

// Most people come in by these two. The app would ask for the same only when its own code has come and run. Whoever
// needs it asks again, and tells.
if (isGoods) import('../pages/goods/detail.vue').catch(() => {})
if ((isGoods || isHome) && isOwn) askConfig().catch(() => {})
