import { observer } from 'mobx-react-lite';
import { type ComponentType, type ReactNode, useState } from 'react';
import { mayOrder, openWhatToOrder } from '../../ai/operations/whatToOrder';
import { EmptyView } from '../../components/list/EmptyView';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { MenuTitle } from '../../duo/MenuTitle';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckBillsFragment } from '../../stock/check/CheckBillsFragment';
import { CheckPlanFragment } from '../../stock/check/CheckPlanFragment';
import { SeasonalIn, SeasonalOut } from '../../stock/inventory/SeasonalWarehouseScreen';
import { WaitPutInStorageScreen } from '../../stock/inventory/WaitPutInStorageScreen';
import { ApplyGoodsIndexScreen } from '../../stock/requisition/ApplyGoodsIndexScreen';
import { ChainTransfersTabScreen } from '../../stock/shopBills/ChainTransfersTabScreen';
import { TransfersTabScreen } from '../../stock/shopBills/TransfersTabScreen';
import { GoodsListPage } from './GoodsListPage';
import type { GoodsListOpening } from './GoodsListStore';
import { type GoodsPageKey, goodsPages } from './goodsPages';

interface Opening extends GoodsListOpening {
  /** The page to begin with. */
  initTabMode?: string;
  /** Of its lists the one with what comes from other shops. */
  isIncoming?: boolean;
}

export interface GoodsPageProps extends ScreenProps<Opening | undefined> {
  /** Stands in the page's header and leads to the other pages. */
  title: ReactNode;
}

/** What moves between businesses has a screen of its own. */
const OWN_SCREEN = 'ChainTransfersTabScreen';

/** Who names no page means this one. */
const FIRST_PAGE = 'GoodsListPage';

const PAGES: Record<GoodsPageKey, ComponentType<GoodsPageProps>> = {
  GoodsListPage,
  CheckPlanFragment,
  CheckBillsFragment,
  TransfersTabScreen,
  ApplyGoodsIndexScreen,
  SeasonalIn,
  SeasonalOut,
  WaitPutInStorageScreen,
  // For who may see nothing else: its own menu stands where the other pages have theirs.
  ChainTransfersTabScreen: ChainTransfersTabScreen as ComponentType<GoodsPageProps>,
};

/** What the shop has and what became of it, each on a page of its own. */
export const GoodsIndexScreen = observer(function GoodsIndexScreen(
  props: ScreenProps<Opening | undefined>,
) {
  const { navigation, route } = props;
  const pages = goodsPages();
  const { params } = route;
  const [chosen, setChosen] = useState<{ key: GoodsPageKey; instead: typeof params }>();
  // Home, which stays beside it on a wide screen, may ask for another page.
  const key = chosen && chosen.instead === params ? chosen.key : params?.initTabMode;
  const current =
    pages.find((page) => page.key === key) ??
    pages.find((page) => page.key !== OWN_SCREEN) ??
    pages.at(0);
  if (!current) {
    return (
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={t('goodsList')} />
        <EmptyView desc={PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE} />
      </Page>
    );
  }

  const entries: { title: TextKey; page?: GoodsPageKey }[] = pages.map(({ key, title }) => ({
    title,
    page: key,
  }));
  // Whoever looks at what there is wants to know what runs low.
  if (mayOrder()) entries.splice(1, 0, { title: 'replenishSuggestions' });
  const openMenu = () =>
    navigation.navigate('MenuScreen', {
      options: entries.map(({ title }) => t(title)),
      currSelected: entries.findIndex(({ page }) => page === current.key),
      onSelect(index: number) {
        const { page } = entries[index];
        if (!page) openWhatToOrder(navigation);
        else if (page === OWN_SCREEN) navigation.navigate(OWN_SCREEN);
        else setChosen({ key: page, instead: params });
      },
    });
  const title = t(current.title);
  const CurrentPage = PAGES[current.key];
  // The filter and days of one page mean nothing to another.
  const isMeant = current.key === (params?.initTabMode ?? FIRST_PAGE);
  return (
    <CurrentPage
      // Home, which stays beside it on a wide screen, may ask for other days.
      key={JSON.stringify(params)}
      {...props}
      route={isMeant ? route : { ...route, params: undefined }}
      title={entries.length > 1 ? <MenuTitle title={title} onPress={openMenu} /> : title}
    />
  );
});
