/*
 * Answers with the fixed title, banner and tabs of the discovery page, the same for every caller;
 * the course tab carries its param as JSON text, not as an object.
 */
import { type Area, endpoint } from '../../endpoint'
import { hero } from '../../media'

export const endpoints: Area = {
  'GET /api/moment/conf/get': endpoint({
    login: 'optional',
    answer: () => ({
      title: '发现',
      banner: [
        {
          imageUrl: hero(['graduation-cap', 'books', 'light-bulb'], '成长学院', '每天十分钟', 'blue'),
          redirectUrl: '/pages/dynamics/article',
        },
      ],
      tabs: [
        { type: 'community' as const, name: '种草', param: '' },
        { type: 'dynamics' as const, name: '素材', param: '' },
        { type: 'article' as const, name: '课程', param: JSON.stringify({ tab_id: 3 }) },
      ],
    }),
  }),
}
