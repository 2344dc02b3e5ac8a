/*
 * Keeps the labels of sellers and of the enterprise, and which customers bear them. A label holds
 * the set of its bearers and a customer knows nothing of its labels, so questions about a customer
 * search the labels. The store is filled when a world opens; afterwards only saving changes it,
 * and only for labels of the calling seller. The reading calls share `ownedBy`, `borne` and
 * `toLabel`, and those about one customer also exist for the enterprise chat.
 */
import { type Area, type Call, endpoint, id, json, listOf, Refusal } from '../../endpoint'
import { type Customer, customers, findCustomer, seededSellers } from '../../model/customers'
import { nextId } from '../../model/ids'
import { worldOpened } from '../../model/signal'
import { memory, type Place } from '../../world'
import { external } from './external'

interface Label {
  id: number
  name: string
  /** None: it is the enterprise's. */
  sellerId?: number
  /** The system gives it, and nobody takes it away. */
  isFixed?: boolean
  customerIds: Set<number>
}

const labels = memory((): Label[] => [])

/**
 * Without an owner it finds the enterprise's labels, as their `sellerId` is undefined too.
 */
const ownedBy = (place: Place, owner?: number) => labels(place).filter(({ sellerId }) => sellerId === owner)

/** The seller's labels on a customer and the enterprise's. */
export const labelsOn = (place: Place, customer: Customer) =>
  labels(place).filter(({ customerIds }) => customerIds.has(customer.id))

const toLabel = ({ id, name, isFixed }: Label) => ({
  label_id: id,
  label_name: name,
  editable: isFixed ? (0 as const) : (1 as const),
})

worldOpened.listen((place: Place) => {
  function seed(names: string[], sellerId?: number) {
    const reach = customers(place).filter((customer) => !sellerId || customer.sellerId === sellerId)
    for (const [at, name] of names.entries()) {
      // Only the first four labels get bearers, spread by the last two digits of the customer's
      // number. Number 500101 gives 0 and bears all four; 500107 gives 6, divisible by 2 and 3 but
      // not by 4 or 5, and bears the first two. Labels from the fifth on have no bearers and are
      // left to be recommended.
      const bearers = at < 4 ? reach.filter(({ id }) => ((id % 100) - 1) % (at + 2) === 0) : []
      const customerIds = new Set(bearers.map(({ id }) => id))
      labels(place).push({ id: labels(place).length + 1, name, sellerId, isFixed: !at, customerIds })
    }
  }
  // The enterprise's come first and get 1 to 3, so they also precede the sellers' wherever a
  // customer's labels are listed.
  seed(['高价值客户', '华东区', '企业采购'])
  for (const sellerId of seededSellers(place))
    seed(['老客户', '喜欢新品', '价格敏感', '宝妈', '待回访', '送礼需求', '周末有空'], sellerId)
})

/** The labels of one owner that the customer bears. */
const borne = (call: Call<{ customer_id: number }>, owner?: number) =>
  labelsOn(call, findCustomer(call, call.params.customer_id)).filter(({ sellerId }) => sellerId === owner)

const plain: Area = {
  'GET /api/customer/label/list': endpoint({ answer: (call) => ownedBy(call, call.userId).map(toLabel) }),
  'GET /api/customer/label/enterprise/list': endpoint({ answer: (call) => ownedBy(call).map(toLabel) }),
  'GET /api/customer/label/user/list': endpoint({
    params: { customer_id: id() },
    answer: (call) => borne(call, call.userId).map(toLabel),
  }),
  'GET /api/customer/label/enterprise/user/list': endpoint({
    params: { customer_id: id() },
    answer: (call) => borne(call).map(toLabel),
  }),
  'GET /api/customer/label/user/recommend/list': endpoint({
    params: { customer_id: id() },
    answer(call) {
      // Compared by identity, which holds because both lists are drawn from the same store.
      const held = borne(call, call.userId)
      return ownedBy(call, call.userId)
        .filter((label) => !label.isFixed && !held.includes(label))
        .map(toLabel)
    },
  }),
  'POST /api/customer/tag/save': endpoint({
    params: { customer_id: id(), label_list: listOf(json<{ name: string }>()) },
    ignored: ['external_user_id'],
    // The names sent are the full wanted state, not an addition: a label of the seller's that
    // isn't named is taken off the customer, and an empty list takes off all but the fixed one.
    // The label itself stays in the store for other customers.
    answer(call) {
      const customer = findCustomer(call, call.params.customer_id)
      // Trimming comes before the set, so that '新' and '新 ' count as one name.
      const names = new Set(call.params.label_list.map(({ name }) => String(name ?? '').trim()))
      // Checked before the first label is created, so a refused call changes nothing.
      if ([...names].some((name) => !name || name.length > 10)) throw new Refusal(400, '标签须为1至10个字')
      for (const name of names)
        if (!ownedBy(call, call.userId).some((known) => known.name === name))
          labels(call).push({ id: nextId(call), name, sellerId: call.userId, customerIds: new Set() })
      // Asks for the labels anew, so those just created without bearers are given to the customer
      // here.
      for (const { name, isFixed, customerIds } of ownedBy(call, call.userId))
        if (!isFixed) customerIds[names.has(name) ? 'add' : 'delete'](customer.id)
    },
  }),
}

export const endpoints: Area = {
  ...plain,
  'GET /api/customer/label/user/list_external': external(plain['GET /api/customer/label/user/list']),
  'GET /api/customer/label/enterprise/user/list_external': external(
    plain['GET /api/customer/label/enterprise/user/list'],
  ),
  'GET /api/customer/label/user/recommend/list_external': external(
    plain['GET /api/customer/label/user/recommend/list'],
  ),
  'POST /api/customer/tag/save_external': external(plain['POST /api/customer/tag/save']),
}
