import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { openMiniProgram } from '../../components/popup/openMiniProgram';
import { showError } from '../../components/popup/showError';
import { GradientColors } from '../../components/theme/ThemeKit';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { openPlatformBinding } from '../../home/search/functions/openPlatformBinding';
import { JumPages, QkH5Svc } from '../../message/QkH5Svc';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openSmsMarketingPortal } from '../smsMarketing';
import { MarketingActivityIcon, TrafficAcquisitionIcon } from '../tiles/gradientIcons';
import { MarketingAppView } from '../tiles/MarketingAppView';
import { FigureCard } from './FigureCard';
import { type AppTarget, MarketingHomeStore } from './MarketingHomeStore';
import { type MarketingCard, offeredTiles } from './marketingTiles';

const tilesOf = (card: MarketingCard) =>
  offeredTiles()
    .filter((tile) => tile.card === card)
    .map((tile) => ({ ...tile, title: t(tile.title) }));

type WebPage = typeof JumPages.SHARE_ORDER | typeof JumPages.BOSS_PERSONA;

const openWebPage = (page: WebPage) =>
  QkH5Svc.getInstance().jumpTo(page, navigationRef).catch(showError);

/** What the shop does to be visited more often, and what came of it. */
export const MarketingHomeScreen = observer(function MarketingHomeScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new MarketingHomeStore());
  const [loads] = useState(() => [
    () => store.loadData(),
    () => store.getVipShopMiniProgramData(),
    () => store.getShowBossPersonaData(),
  ]);

  // Without an answer the page shows what it showed before.
  useFocusEffect(
    useCallback(() => {
      for (const load of loads) loadInBackground(load);
    }, [loads]),
  );

  const opens = (name: string) => () => navigation.navigate(name);
  const figures = [
    {
      title: t('onlineShop'),
      figures: store.vipShopItems,
      onPress: opens('VShopScreen'),
      right: [],
    },
    {
      title: t('coupons'),
      figures: store.couponsItems,
      onPress: opens('CouponsListScreen'),
      right: [Features.coupons.grant, Features.coupons.add, Features.coupons.stop],
    },
    {
      title: t('smsMarketing'),
      figures: store.smsItems,
      onPress: openSmsMarketingPortal,
      right: [Features.appMarket.sms],
      // Messages that reach nobody are none that the shop has left.
      isLeftOut: Boolean(stores.commonStore.unreached.sms),
    },
    {
      title: t('vipLevels'),
      figures: store.svipSumItems,
      onPress: opens('VipRulesScreen'),
      right: [Features.customer.query],
    },
    {
      title: t('receiptService'),
      figures: store.qkServiceItems,
      onPress: () => navigation.navigate('ETicketScreen', { doneFlag: 0 }),
      right: [Features.purchase.query],
    },
  ].filter(
    ({ right, isLeftOut }) =>
      !isLeftOut && (!right.length || right.some(PermissionSvc.hasPermission)),
  );

  const oldMall = {
    title: t('memberMall'),
    iconName: 'ic_vip_card' as const,
    open: () => openMiniProgram(store.oldVipShopParams),
  };
  const bossPersona = {
    title: t('bossPersona'),
    iconName: 'ic_user' as const,
    open: () => openWebPage(JumPages.BOSS_PERSONA),
  };
  const activities = tilesOf('activities');
  const customers = [
    ...tilesOf('customers'),
    ...(store.oldVipShopData.url ? [oldMall] : []),
    ...(store.showBossPersonaDataVisible ? [bossPersona] : []),
  ];
  const traffic = store.trafficAcquisitionItems;

  function openTile(tile: { screen?: string; open?: () => unknown }) {
    if (tile.screen) navigation.navigate(tile.screen);
    else tile.open?.();
  }

  function openTarget({ type, key }: AppTarget) {
    const { touchStickers } = Features;
    if (type === 'screen') {
      if (PermissionSvc.hasPermissionAndShowMessage(touchStickers.query)) navigation.navigate(key);
    } else if (key === 'shareOrder') openWebPage(JumPages.SHARE_ORDER);
    else openPlatformBinding(navigationRef);
  }

  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={styles.figures}>
        {figures.map((card) => (
          <FigureCard key={card.title} {...card} />
        ))}
      </View>
      {activities.length ? (
        <MarketingAppView
          title={t('marketingActivities')}
          customTitleIcon={<MarketingActivityIcon />}
          items={activities}
          onItemPress={openTile}
        />
      ) : null}
      {customers.length ? (
        <MarketingAppView
          title={t('customers')}
          iconName="ic_vip_card"
          iconBackgroundColor={GradientColors.blue}
          items={customers}
          onItemPress={openTile}
        />
      ) : null}
      {store.aiCenterItems.length ? (
        <MarketingAppView
          title={t('aiCenter')}
          items={store.aiCenterItems}
          onItemPress={({ key }) => navigation.navigate('AICenterScreen', { cardKey: key })}
        />
      ) : null}
      {traffic.length ? (
        <MarketingAppView
          title={t('trafficAcquisition')}
          customTitleIcon={<TrafficAcquisitionIcon />}
          items={traffic}
          onItemPress={openTarget}
        />
      ) : null}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  page: { width: '100%', maxWidth: 1120, alignSelf: 'center', padding: 12, gap: 12 },
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
});
