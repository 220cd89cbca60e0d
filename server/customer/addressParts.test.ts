import { expect, test } from 'vitest';
import { addressParts } from './addressParts';

test.each([
  ['浙江省杭州市上城区人民路168号', ['浙江省', '杭州市', '上城区', '人民路168号']],
  ['北京朝阳区建国路1号', ['北京市', '北京市', '朝阳区', '建国路1号']],
  ['万象城3楼', [undefined, undefined, undefined, '万象城3楼']],
  [
    '168 Central Street, Shangcheng District, Hangzhou, Zhejiang, China',
    ['Zhejiang', 'Hangzhou', 'Shangcheng District', '168 Central Street'],
  ],
  ["9 Bell Road, Yanta, Xi'an", ['Shaanxi', "Xi'an", 'Yanta', '9 Bell Road']],
  ['1 Jianguo Road, Chaoyang, Beijing', ['Beijing', 'Beijing', 'Chaoyang', '1 Jianguo Road']],
  ['2nd floor, Grand Mall', [undefined, undefined, undefined, '2nd floor, Grand Mall']],
])('the places of %s', (address, parts) => {
  const { province, city, district, detail } = addressParts(address);
  expect([province, city, district, detail]).toEqual(parts);
});
