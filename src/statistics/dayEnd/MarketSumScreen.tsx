import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { documents } from '../../platform/documents';
import { PullToRefresh } from '../../platform/PullToRefresh';
import type { ReportOpener } from '../ReportScopeStore';
import { ReportTopView } from '../reports/ReportTopView';
import { BusinessSumTypeView } from './BusinessSumTypeView';
import { MarketSumStore, type SumItem } from './MarketSumStore';

/** The business of some days by its sides, each figure with the report behind it. */
export const MarketSumScreen = observer(function MarketSumScreen({
  navigation,
  route,
}: ScreenProps<ReportOpener | undefined>) {
  const { colors } = useTheme();
  const { shopId, dateParam } = route.params ?? {};
  const [store] = useState(() => new MarketSumStore(shopId).begin({ dateParam }));
  const { sumItems, isLoading } = store;
  const { read: load, emptiness } = useReading(() => store.load());
  // While somebody looks at a report behind it, others go on selling.
  useWhenBack(load);

  function open({ actionParam, disable }: SumItem) {
    if (!actionParam || disable) return;
    navigation.push(actionParam.target, actionParam.payload());
    track('UA_DIARY_BUSINESS_COLLECT_REPORT');
  }

  async function showPaper() {
    try {
      const uri = await withLoading(async () =>
        documents.download(await store.loadPdf(), 'businessSum.pdf'),
      );
      navigation.navigate('PDFScreen', { source: { uri }, title: t('businessSum') });
    } catch (error) {
      showError(error);
    }
  }

  const openCalendar = () =>
    navigation.navigate('BusinessDayEndScreen', { selectedShopIds: store.selectedShopIds });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('businessSum')}
        navigationRightItems={[
          <View key="calendar" accessibilityLabel={t('dayEnds')}>
            <IconFont name="ic_calendar" size={20} color={colors.qk_primaryInfoColor} />
          </View>,
          <FirstTimeHint
            key="paper"
            storageKey="isFirstLookBusinessSum"
            text={t('businessSumGuide')}
            isReady={sumItems.length > 0}
          >
            <View accessibilityLabel={t('share')}>
              <IconFont name="ic_share" size={20} color={colors.qk_primaryInfoColor} />
            </View>
          </FirstTimeHint>,
        ]}
        onRightItemsClickHandler={(index) => (index ? showPaper() : openCalendar())}
      />
      <DuoContentSafeAreaView>
        <ReportTopView store={store} isOneShop onChange={load} />
        <ScrollView
          contentContainerStyle={styles.content}
          refreshControl={
            <PullToRefresh
              refreshing={isLoading && sumItems.length > 0}
              onRefresh={() => {
                store.refreshShops();
                load();
              }}
            />
          }
        >
          {sumItems.map(({ key, title, desc, data }) => (
            <BusinessSumTypeView
              key={key}
              title={title}
              desc={desc}
              items={data}
              onContentItemClick={open}
            />
          ))}
          {sumItems.length ? null : emptiness}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  content: {
    width: '100%',
    maxWidth: 720,
    flexGrow: 1,
    alignSelf: 'center',
    gap: 10,
    padding: 10,
    paddingBottom: 40,
  },
});
