import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';

interface Kind {
  name: IconName;
  color: string;
}

const sale: Kind = { name: 'shouye-maihuo', color: '#cb361f' };

const kinds: Record<string, Kind> = {
  sale,
  purchase: { name: 'shouye-jinhuo', color: '#157d4d' },
  cust: { name: 'shouye-kehu', color: '#236bcf' },
  goods: { name: 'shouye-huopin', color: '#c22e6b' },
};

/** The round icon of a card. */
export function CellIcon({ kind }: { kind: string }) {
  const { name, color } = kinds[kind] ?? sale;
  return (
    <IconFont name={name} size={14} color="#FFFFFF" circle viewSize={22} backgroundColor={color} />
  );
}
