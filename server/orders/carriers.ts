/** Carriers that the shop can order a parcel from. The last one takes none, for tries. */
export const EXPRESS = [
  { id: 1, name: '顺丰速运', code: 'SF' },
  { id: 2, name: '中通快递', code: 'ZTO' },
  { id: 3, name: '圆通速递', code: 'YTO' },
  { id: 4, name: '京东物流', code: 'JD' },
  { id: 9, name: '停运演示快递', code: 'NONE' },
];

export const REFUSING = 9;
