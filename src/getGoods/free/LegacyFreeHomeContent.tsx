import { useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { type TextKey, t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GetGoodsList } from '../list/GetGoodsList';
import { GetGoodsStore } from '../list/GetGoodsStore';
import { SupplierList } from '../suppliers/SupplierList';
import { AccountMenu } from './AccountMenu';
import { FreeHomeBar } from './FreeHomeBar';
import { FreeIndexPage } from './FreeIndexPage';
import { FreeMessagesButton } from './FreeMessagesButton';

const TABS: { key: string; title: TextKey }[] = [
  { key: 'index', title: 'IndexScreen' },
  { key: 'list', title: 'getGoodsTitle' },
  { key: 'suppliers', title: 'provider' },
];

interface Props extends Pick<ScreenProps, 'navigation'> {
  initialTab: string;
  onTabFocused: (tab: string) => void;
  onBackToPrimary: () => void;
}

/** The older pages of a free account, with the way out of it. */
export function LegacyFreeHomeContent(props: Props) {
  const { navigation, initialTab, onTabFocused, onBackToPrimary } = props;
  const [tab, setTab] = useState(initialTab);
  const [bills] = useState(() => new GetGoodsStore());

  function show(next: string) {
    setTab(next);
    onTabFocused(next);
  }

  return (
    <Page>
      <FreeHomeBar onBack={onBackToPrimary}>
        <FreeMessagesButton />
        <AccountMenu />
      </FreeHomeBar>
      <TabsView
        items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
        activeItemIndex={TABS.findIndex(({ key }) => key === tab)}
        onTabItemClick={(_index, { key }) => show(key)}
      />
      {tab === 'index' ? <FreeIndexPage navigation={navigation} /> : null}
      {tab === 'list' ? <GetGoodsList store={bills} navigation={navigation} /> : null}
      {tab === 'suppliers' ? <SupplierList navigation={navigation} /> : null}
    </Page>
  );
}
