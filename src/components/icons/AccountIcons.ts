import type { IconFontProps } from './IconFont';

export enum AccountIconType {
  OnlinePay = 'OnlinePay',
  Alipay = 'Alipay',
  Wechat = 'Wechat',
  Stored = 'Stored',
  StoredBonus = 'StoredBonus',
  Cash = 'Cash',
  Card = 'Card',
  MicroMall = 'MicroMall',
  All = 'All',
}

function disc(name: IconFontProps['name'], backgroundColor: string): IconFontProps {
  return { name, size: 12, color: '#FFF', circle: true, viewSize: 20, backgroundColor };
}

/** The icon of each kind of money account. */
export const AccountIconConfigs: Record<AccountIconType, IconFontProps> = {
  [AccountIconType.OnlinePay]: disc('ic_scan', '#cb361f'),
  [AccountIconType.Alipay]: disc('ic_pay', '#3DABFF'),
  [AccountIconType.Wechat]: disc('denglu_weixin', '#38C78D'),
  [AccountIconType.Stored]: disc('gerenzhongxin_qianbao', '#b15200'),
  [AccountIconType.StoredBonus]: disc('zengzhiyingyong-tuijianyouli', '#FF66B3'),
  [AccountIconType.Cash]: disc('shoukuan-yue', '#986200'),
  [AccountIconType.Card]: disc('ic_vip_card', '#6666FF'),
  [AccountIconType.MicroMall]: disc('shouye-huopin', '#376eb5'),
  [AccountIconType.All]: disc('icon_list', '#8A919C'),
};
