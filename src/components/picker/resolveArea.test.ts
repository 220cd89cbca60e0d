/*
 * Checks that chosen names become one valid place per level, with the first entry as fallback, and
 * that Latin names replace the known ones.
 */
import { expect, test } from 'vitest';
import { latinNames, resolveArea } from './resolveArea';

const regions = [
  { label: '浙江省', children: [{ label: '杭州市', children: [{ label: '西湖区' }] }] },
  {
    label: '广东省',
    children: [{ label: '广州市', children: [{ label: '天河区' }, { label: '越秀区' }] }],
  },
  { label: '香港特别行政区', children: [] },
];

// In the third case 杭州市 isn't found under 广东省, so its first city 广州市 is taken, and then that
// city's first district 天河区.
test.each([
  ['nothing chosen yet', [], ['浙江省', '杭州市', '西湖区']],
  ['everything named', ['广东省', '广州市', '越秀区'], ['广东省', '广州市', '越秀区']],
  ['another province than that of the city', ['广东省', '杭州市'], ['广东省', '广州市', '天河区']],
  ['a province without cities', ['香港特别行政区'], ['香港特别行政区']],
])('%s', (_case, names, chosen) => {
  expect(resolveArea(regions, names).map((column) => column.chosen)).toEqual(chosen);
});

test.each([
  ['places as maps abroad have them', ['浙江省', '杭州市'], ['Zhejiang', 'Hangzhou']],
  ['those that no list knows stay', ['浙江省', '新市', '西湖区'], ['Zhejiang', '新市', '西湖区']],
])('%s', (_case, names, latin) => {
  const cities = [{ label: '杭州市', latin: 'Hangzhou', children: [{ label: '西湖区' }] }];
  const known = [{ label: '浙江省', latin: 'Zhejiang', children: cities }];
  expect(latinNames(known, names)).toEqual(latin);
});
