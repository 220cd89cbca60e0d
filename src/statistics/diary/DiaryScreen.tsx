/*
 * Shows the business diary: ways into other reports, a header for choosing days, comparison and
 * shops, and a card of figures for each section the user may see. Choice and figures lie in one
 * DiaryTabStore per mounted Diary. A choice in the header goes to the store's queryData, and the
 * observers here draw again once days and figures have changed together. Tabs and scroll position
 * are tied by useSectionTabs, which gets the store's highlight and hands back refs and handlers. A
 * load error replaces the sections only while there are no figures at all.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { withLoading } from '../../components/popup/withLoading';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { DiaryTopView } from '../dates/DiaryTopView';
import { shopFilter } from '../shopFilter';
import { DateChooseMode } from '../statisticsConstants';
import { type DiaryChoice, DiaryTabStore } from './DiaryTabStore';
import type { ComparisonItem } from './diaryItems';
import { diaryTitles } from './diaryTitles';
import { ItemTitle } from './ItemTitle';
import { ReportEntries } from './ReportEntries';
import { SalesTrend } from './SalesTrend';
import { useDiaryUpdates } from './useDiaryUpdates';
import { useSectionTabs } from './useSectionTabs';
import { ARROW_WIDTH, WrapItemCell } from './WrapItemCell';

/**
 * The params may be missing altogether, hence the optional chain where they are read. The flag is
 * a request for one time: it is taken back as soon as it has been seen.
 */
type Props = ScreenProps<{ initOpenGoodsAnalyze?: boolean } | undefined>;

/** The business of a day or of other days, beside what was before. It begins anew in another shop. */
export const DiaryScreen = observer(function DiaryScreen(props: Props) {
  const { commonStore, userStore } = stores;
  // The commas keep ids from running together: 1 and 23 give "1,23", but 12 and 3 give "12,3". A
  // missing user leaves its place empty. Another text here means another key, so React drops the
  // old Diary with its store, and nothing chosen or loaded for the former shop or user is carried
  // over.
  const owner = [commonStore.unitId, commonStore.shopId, userStore.user?.userId].join();
  return <Diary key={owner} {...props} />;
});

/**
 * Stands apart from DiaryScreen because a component can't set its own key: the state in here lasts
 * as long as the owner stays the same.
 */
const Diary = observer(function Diary({ navigation, route }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useLayout();
  const { bottom } = useSafeAreaInsets();
  // The function form builds the store on the first render only. The store has to outlive renders,
  // as it holds the choice and the queries under way.
  const [store] = useState(() => new DiaryTabStore());
  // These are getters, read during render so that the observer follows them. Despite its name,
  // getData is the figures themselves: undefined until the first answer, and again when the store
  // moves on to a new day.
  const { contentItems, showDataSource, getData, mode, isCustom } = store;
  // The store's highlight can be passed on bare because the store binds its methods (autoBind).
  const sections = useSectionTabs({
    keys: contentItems.map(({ key }) => key),
    highlight: store.highlight,
  });
  useDiaryUpdates(store, navigation);
  useGoodsAnalysis({ navigation, route });

  // A pull has its own spinner, so this goes without withLoading. The error is caught before the
  // last step; otherwise a failed query would leave the spinner turning.
  async function refresh(isPull: boolean) {
    store.setRefresh(isPull);
    await store.queryData().catch(showError);
    store.setRefresh(false);
  }
  // Takes only what changes, and queryData lays it over the choice still under way or the one
  // shown. A new compareMode thus keeps days and shops, and an empty change asks for the same
  // again, as the retry card does. When it fails, the error is shown and the old choice stays.
  const choose = (change: Partial<DiaryChoice>) =>
    withLoading(() => store.queryData(change)).catch(showError);

  // The names must be those of the store's contentItems, since each section looks up its icon and
  // items by its key. A section without an entry here would get no items, and Section would throw
  // on them.
  const sources: Record<string, { icon: IconName; items: ComparisonItem[] }> = {
    sales: { icon: 'xiao', items: showDataSource.saleDataSource },
    customer: { icon: 'ke', items: showDataSource.customerDataSource },
    goods: { icon: 'huo', items: showDataSource.goodsDataSource },
    profit: { icon: 'li', items: showDataSource.profitsDataSource },
  };
  // The store keeps loadError only from quiet queries that failed with nothing to show; a later
  // success clears it. While it holds, one card to tap stands in place of all sections.
  const hasFailed = Boolean(store.loadError) && !getData;
  // A year and freely chosen days have no trend card. For the others the card is there before its
  // figures, with a blank 168 high in place of the chart.
  const hasTrend = mode !== DateChooseMode.year && !isCustom;

  // The sticky index 1 counts the children of the ScrollView: ReportEntries is 0 and scrolls away,
  // the header is 1 and stays. Whoever puts a child before the header must raise the index. The
  // view below the ScrollView adds the lower safe area only where the window is wider than high.
  return (
    <Page>
      <ScrollView
        ref={sections.scrollView}
        style={styles.scroll}
        stickyHeaderIndices={[1]}
        scrollsToTop={false}
        scrollEventThrottle={100}
        onScroll={sections.onScroll}
        onScrollBeginDrag={sections.onScrollBeginDrag}
        refreshControl={
          <PullToRefresh refreshing={store.isRefresh} onRefresh={() => refresh(true)} />
        }
      >
        <ReportEntries navigation={navigation} opener={store.opener} />
        <View style={styles.header} ref={sections.header}>
          <View style={styles.column}>
            <DiaryTopView
              showCompareMode
              mode={mode}
              compareMode={store.compareMode}
              startDate={store.startDate}
              endDate={store.endDate}
              shopItems={store.shopItems}
              selectedShopIds={store.selectedShopIds}
              onShopChooseChanged={(shops) => choose({ selectedShopIds: shopFilter(shops) })}
              dateDidChanged={choose}
              compareModeChange={(change) => choose({ compareMode: change.mode })}
            />
            <View style={styles.tabs} role="tablist">
              {contentItems.map(({ key, title }) => {
                // With nothing marked yet, or a marked section that the user may no longer see,
                // the store names the first visible section, so one tab is active whenever there
                // are tabs.
                const isActive = key === store.highlightContentKey;
                return (
                  <TouchableOpacity
                    key={key}
                    role="tab"
                    aria-selected={isActive}
                    style={styles.tab}
                    onPress={() => sections.press(key)}
                  >
                    <FittingText
                      numberOfLines={2}
                      style={[styles.tabText, isActive && styles.activeText]}
                    >
                      {title}
                    </FittingText>
                    {isActive && <View style={styles.underline} />}
                  </TouchableOpacity>
                );
              })}
            </View>
          </View>
        </View>
        <View style={styles.content} ref={sections.content}>
          {contentItems.length ? null : (
            <EmptyView desc={PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE} />
          )}
          {hasFailed && (
            <TouchableOpacity role="button" style={styles.card} onPress={() => choose({})}>
              <Text style={styles.failure}>{`${store.loadError}\n${t('listRetry')}`}</Text>
            </TouchableOpacity>
          )}
          {(hasFailed ? [] : contentItems).map(({ key }) => (
            <View key={key} style={styles.section} ref={sections.section(key)}>
              {key === 'sales' && hasTrend && (
                <View style={styles.card}>
                  <Text style={styles.cardTitle}>{t('salesTrends')}</Text>
                  {getData?.salesMoneyTrendQuota ? (
                    <SalesTrend trend={getData.salesMoneyTrendQuota} />
                  ) : (
                    <View style={styles.noTrend} />
                  )}
                </View>
              )}
              <Section store={store} sectionKey={key} {...sources[key]} />
            </View>
          ))}
        </View>
      </ScrollView>
      <View style={{ height: width > height ? bottom : 0 }} />
    </Page>
  );
});

/** What figures mean that don't say it themselves. */
const TIPS: Record<string, { title: TextKey; text: TextKey } | undefined> = {
  sales: { title: 'salesFigures', text: 'salesFiguresTip' },
  customer: { title: 'customerFigures', text: 'customerFiguresTip' },
  goods: { title: 'goodsFigures', text: 'goodsFiguresTip' },
};

interface SectionProps {
  store: DiaryTabStore;
  /**
   * One of the keys in contentItems; it picks the tip, and only "sales" gets the compared days
   * under its title.
   */
  sectionKey: string;
  icon: IconName;
  /**
   * May be empty, which leaves just the title row. Each item needs at least one entry in data: the
   * first carries the name of the figure, which is also the React key and so must differ between
   * items; further entries are shops.
   */
  items: ComparisonItem[];
}

/** The figures of one side of the business. */
const Section = observer(function Section({ store, sectionKey, icon, items }: SectionProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const titles = diaryTitles(store);
  // Title and cells must get the same flag: freely chosen days have a single value per figure,
  // other periods have current, last and ratio.
  const custom = store.isCustom;
  // Undefined for profit, which has no tip; its title then shows the icon without a button.
  const tip = TIPS[sectionKey];
  // The figures of several shops fold out: an arrow stands beside them.
  const hasArrow = items.some(({ data }) => data.length > 1);
  // One item that folds out is enough to indent the whole title row: with 1 and 3 entries in data,
  // hasArrow is true and the title gives up ARROW_WIDTH on the right.
  return (
    <View style={styles.card}>
      <ItemTitle
        custom={custom}
        imgView={
          <>
            <IconFont name={icon} size={24} color={colors.qk_primaryColor} />
            {tip && (
              <Touchable
                role="button"
                aria-label={t(tip.title)}
                hitSlop={10}
                onPress={() => TipModal.show({ title: t(tip.title), contentText: t(tip.text) })}
              >
                <IconFont {...IconConfigs.tips} size={14} />
              </Touchable>
            )}
          </>
        }
        text1={titles.last}
        subText1={sectionKey === 'sales' ? titles.lastDays : undefined}
        text2={titles.current}
        text3={titles.ratio}
        style={hasArrow && { paddingRight: ARROW_WIDTH }}
      />
      {items.map((item) => (
        <View key={item.data[0].shopName}>
          <SeparatorLine />
          <WrapItemCell item={item} custom={custom} />
        </View>
      ))}
    </View>
  );
});

/** Whoever was sent here for the goods analysis gets there, each time anew. */
function useGoodsAnalysis({ navigation, route }: Props) {
  const isAsked = route.params?.initOpenGoodsAnalyze;
  useEffect(() => {
    if (!isAsked) return;
    // Taken back before anything else, so that the next request is a change again: true,
    // undefined, true runs the effect each time, while true after true would not. The run caused
    // by undefined ends at the check above.
    navigation.setParams({ initOpenGoodsAnalyze: undefined });
    // Without the right the request is used up all the same, and the user stays on the diary.
    if (PermissionSvc.hasPermission(Features.diary.goodsAnalyze)) {
      navigation.navigate('GoodAnalyseScreen');
    }
  }, [isAsked, navigation]);
}

/**
 * Shared by the header's inner view and the content, so both keep the same edges on wide windows
 * while the header's background runs across the full width. The const assertion keeps the literal
 * types that the style types ask for.
 */
const column = { width: '100%', maxWidth: 1120, alignSelf: 'center' } as const;

/**
 * Diary and Section both take their styles from here: a change to card touches the failure, the
 * trend and every section's figures.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    scroll: { flex: 1 },
    header: {
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    tabs: { flexDirection: 'row' },
    tab: {
      flex: 1,
      height: 44,
      paddingHorizontal: 4,
      alignItems: 'center',
      justifyContent: 'center',
    },
    tabText: { ...text.value, alignSelf: 'stretch', textAlign: 'center' },
    activeText: { color: colors.qk_primaryColor, fontWeight: 'bold' },
    underline: {
      position: 'absolute',
      bottom: 0,
      width: 44,
      height: 3,
      borderRadius: 1.5,
      backgroundColor: colors.qk_primaryColor,
    },
    column,
    content: {
      ...column,
      gap: 10,
      padding: 10,
      paddingBottom: 50,
    },
    section: { gap: 10 },
    card: {
      borderRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cardTitle: { ...text.heading, paddingHorizontal: 15, paddingTop: 12 },
    noTrend: { height: 168 },
    failure: { ...text.body, padding: 20, lineHeight: 24, textAlign: 'center' },
  });
}
