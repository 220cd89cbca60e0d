import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { JumPages } from '../../message/QkH5Svc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityStateTag } from '../activities/ActivityStateTag';
import { openGuide } from '../activities/openGuide';
import { FlashGoodsRow } from './FlashGoodsRow';
import type { FlashSale } from './SecondKillApi';
import { SecondKillListStore } from './SecondKillListStore';

/** The shop's flash sales. */
export const SecondKillListScreen = observer(function SecondKillListScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new SecondKillListStore());
  const { nextChange } = store;

  useEffect(() => {
    const renew = () => store.reload().catch(showError);
    return EventBus.on(EventTypes.SECOND_KILL_UPDATE, renew);
  }, [store]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change has a timer of its own
  useEffect(() => store.watchNextChange(), [store, nextChange]);

  function add() {
    const mayAdd = PermissionSvc.hasPermissionAndShowMessage(Features.timeLimitD.add);
    if (mayAdd) navigation.navigate('SecondKillEditScreen');
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('flashSale')}
        showHintIcon={hasMakerPages()}
        hintIconClick={() => openGuide(JumPages.OPEN_S_K_GUIDE)}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={store.tabItems}
          activeItemIndex={store.tabActiveIdx}
          onTabItemClick={(index) => {
            store.setTab(index);
            store.reload().catch(showError);
          }}
        />
        <GuideBanner title={t('flashSaleIsOnline')} />
        <PagedList
          store={store}
          emptyText={t('noActivities')}
          ItemSeparatorComponent={undefined}
          renderItem={({ item }) => (
            <SaleRow
              sale={item}
              onPress={() => navigation.navigate('SecondKillDetailsScreen', { id: item.id })}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function SaleRow({ sale, onPress }: { sale: FlashSale; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { goodsItem, execNum, stockNum, startDate, endDate, groupFlag } = sale;
  return (
    <Touchable style={styles.card} accessibilityRole="button" onPress={onPress}>
      <FlashGoodsRow item={goodsItem} {...{ execNum, stockNum }} />
      <View style={styles.foot}>
        <Text
          style={styles.period}
        >{`${DateUtl.dateTimeText(startDate)} ~ ${DateUtl.dateTimeText(endDate)}`}</Text>
        <ActivityStateTag groupFlag={groupFlag} />
      </View>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      borderRadius: 10,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    foot: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 10,
      paddingHorizontal: 14,
      paddingBottom: 12,
    },
    period: { ...texts(theme).note, flexShrink: 1 },
  });
}
