import { expect, test } from 'vitest';
import { latinPlace } from './latinPlace';

test.each([
  ['浙江省', 'Zhejiang'],
  ['重庆市', 'Chongqing'],
  ['西安市', 'Xi’an'],
  ['陕西省', 'Shaanxi'],
  ['内蒙古自治区', 'Inner Mongolia'],
  ['广西壮族自治区', 'Guangxi'],
  ['延边朝鲜族自治州', 'Yanbian'],
  ['琼中黎族苗族自治县', 'Qiongzhong'],
  ['香港特别行政区', 'Hong Kong'],
  ['赵县', 'Zhaoxian'],
])('%s is %s', (label, latin) => {
  expect(latinPlace(label)).toBe(latin);
});
