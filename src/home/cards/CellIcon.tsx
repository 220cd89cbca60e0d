import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';

interface Kind {
  name: IconName;
  color: string;
}

const sale: Kind = { name: 'shouye-maihuo', color: '#FF5500' };

const kinds: Record<string, Kind> = {
  sale,
  purchase: { name: 'shouye-jinhuo', color: '#72CD0E' },
  cust: { name: 'shouye-kehu', color: '#0CC8C8' },
  goods: { name: 'shouye-huopin', color: '#F5A623' },
};

/** The round icon of a card. */
export function CellIcon({ kind }: { kind: string }) {
  const { name, color } = kinds[kind] ?? sale;
  return (
    <IconFont name={name} size={14} color="#FFFFFF" circle viewSize={22} backgroundColor={color} />
  );
}
