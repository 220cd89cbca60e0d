export interface PayeeBank {
  title: string;
  key: string;
}

/** Where the money of online payments can go, by the keys of the pay service. */
export const payeeBanks: PayeeBank[] = [
  { title: '农业银行', key: '0' },
  { title: '工商银行', key: '1' },
  { title: '中国银行', key: '13' },
  { title: '建设银行', key: '2' },
  { title: '交通银行', key: '3' },
  { title: '华夏银行', key: '4' },
  { title: '光大银行', key: '5' },
  { title: '招商银行', key: '6' },
  { title: '中信银行', key: '7' },
  { title: '兴业银行', key: '8' },
  { title: '民生银行', key: '9' },
  { title: '恒丰银行', key: '10' },
  { title: '深圳发展银行', key: '11' },
  { title: '广东发展银行', key: '12' },
  { title: '浦东发展银行', key: '14' },
];

/** The bank behind online payments itself, which pays out by another road. */
export const isCiticBank = ({ key }: PayeeBank) => key === '7';
