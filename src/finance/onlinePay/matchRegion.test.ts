import { expect, test } from 'vitest';
import { type CodedRegion, matchRegion } from './matchRegion';

const place = (label: string, value: string, children?: CodedRegion[]): CodedRegion => ({
  label,
  value,
  children,
});

const regions = [
  place('吉林省', '22', [
    place('吉林市', '2202', [place('昌邑区', '220202')]),
    place('长春市', '2201', [place('朝阳区', '220104')]),
  ]),
  place('北京市', '11', [place('北京市', '1101', [place('朝阳区', '110105')])]),
];

test.each([
  ['a whole name', ['吉林省', '长春市', '朝阳区'], ['22', '2201', '220104']],
  ['names without what kind of place it is', ['北京', '北京', '朝阳'], ['11', '1101', '110105']],
  ['an empty district', ['北京市', '北京市', ''], undefined],
  ['a missing city', ['北京市'], ['11']],
  ['a district of another city', ['吉林省', '长春市', '昌邑区'], undefined],
  ['nothing at all', [], undefined],
])('%s', (_case, names, codes) => {
  expect(matchRegion(regions, names)).toEqual(codes);
});
