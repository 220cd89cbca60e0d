import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { GoodsRow } from '../GoodsRow';
import {
  type ChosenGoods,
  CommonGoodsSelectionStore,
  type GoodsSelection,
} from './CommonGoodsSelectionStore';
import { GOODS_ROW_HEIGHT, GoodsItemView } from './GoodsItemView';
import { GoodsSelectionSlideConfig } from './GoodsSelectionSlideConfig';
import { SelectedGoodsSheet } from './SelectedGoodsSheet';
import { GoodsSelectionContext, useGoodsSelectionStore } from './useGoodsSelectionStore';

interface Params extends GoodsSelection {
  /** Offers to choose all goods that match the filters, instead of single ones. */
  enableSelAll?: boolean;
  onValueChanged?: (goods: ChosenGoods[]) => void;
  /** Saves the goods at once: the picker stays until that has succeeded. */
  submitNewlyGoodsFun?: (goods: ChosenGoods[]) => Promise<unknown> | unknown;
  onSelAllWithFilterParams?: (params: Json) => void;
}

const renderGoods = ({ item }: { item: GoodsRow }) => <GoodsItemView goods={item} />;

/** Chooses the goods that an offer applies to, or one style to filter by. */
export const CommonGoodsSelectionScreen = observer(function CommonGoodsSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CommonGoodsSelectionStore(route.params));
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    store.loadSlideFilterConfig();
  }, [store]);

  return (
    <GoodsSelectionContext value={store}>
      <View style={styles.page}>
        <NavigationHeaderWithRoute navigationTitleItem={t('chooseGoods')} />
        <DuoContentSafeAreaView style={styles.page}>
          <View style={styles.search}>
            <SearchView
              hint={t('goodsSearchWidthBarcodeHint')}
              showScan
              historyKey="commonGoodsSelection"
              onTextChange={(text) => {
                store.setSearchToken(text);
                reload();
              }}
            />
          </View>
          <View>
            <FilterBar
              style={styles.filterBar}
              items={store.filterDataSource}
              navigation={navigation}
              onUpdateFilterParam={(item) => {
                store.filterChanged(item);
                reload();
              }}
            />
            <FilterButton onPress={() => panel.current?.show()} />
          </View>
          <SlideFilterComponent
            ref={panel}
            navigation={navigation}
            dataSource={store.slideFilterDataSource}
            onValueChanged={(values) => {
              store.slideFilterChanged(values);
              reload();
            }}
            onConfigFilterParams={() =>
              GoodsSelectionSlideConfig.show({
                items: store.slideFilterOrgDataSource,
                onUpdateCompeleted: () => store.loadSlideFilterConfig(),
              })
            }
          />
          <View style={styles.page}>
            <PagedList
              store={store}
              renderItem={renderGoods}
              estimatedItemSize={GOODS_ROW_HEIGHT}
              ItemSeparatorComponent={undefined}
              keyboardShouldPersistTaps="handled"
            />
          </View>
          <Footer params={route.params} goBack={() => navigation.goBack()} />
        </DuoContentSafeAreaView>
      </View>
    </GoodsSelectionContext>
  );
});

const FilterButton = observer(function FilterButton({ onPress }: { onPress: () => void }) {
  const { store } = useGoodsSelectionStore();
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isFiltered = Object.keys(store.slideFilterParams).length > 0;
  const color = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  return (
    <TouchableOpacity
      style={styles.filterButton}
      accessibilityRole="button"
      aria-selected={isFiltered}
      onPress={onPress}
    >
      <Text style={[styles.filterText, { color }]}>{t('filter')}</Text>
      <IconFont name="ic_filter" size={16} color={color} />
    </TouchableOpacity>
  );
});

interface FooterProps {
  params: Params;
  goBack: () => void;
}

const Footer = observer(function Footer({ params, goBack }: FooterProps) {
  const { store } = useGoodsSelectionStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isConfirming = useRef(false);
  const { enableSelAll, onSelAllWithFilterParams, submitNewlyGoodsFun, onValueChanged } = params;
  const { isAllMatching, singleSelection, totalSelected } = store;

  async function handOver() {
    if (isAllMatching) {
      onSelAllWithFilterParams?.(store.getSelAllFilterParams());
      return;
    }
    const goods = await store.selectedGoods();
    if (submitNewlyGoodsFun) await submitNewlyGoodsFun(goods);
    else onValueChanged?.(goods);
  }

  async function confirm() {
    if (isConfirming.current) return;
    if (submitNewlyGoodsFun && !totalSelected) {
      Toast.show(t('pleaseChooseGoods'));
      return;
    }
    isConfirming.current = true;
    try {
      await handOver();
      goBack();
    } catch (error) {
      showError(error);
    } finally {
      isConfirming.current = false;
    }
  }

  const canShowTicked = totalSelected > 0 && !isAllMatching;
  return (
    <View style={styles.footer}>
      {singleSelection ? null : (
        <View style={styles.ticks}>
          <Tick
            text={t('allLoaded')}
            isOn={!isAllMatching && store.dataSource.length > 0 && store.isSelectedAll}
            onPress={() => store.selectAllToggle()}
          />
          {enableSelAll ? (
            <Tick
              text={t('allThatMatch')}
              isOn={isAllMatching}
              onPress={() => store.setAllMatching(!isAllMatching)}
            />
          ) : null}
        </View>
      )}
      <TouchableOpacity
        style={styles.count}
        accessibilityRole="button"
        disabled={!canShowTicked}
        onPress={() =>
          PopupHost.show(<SelectedGoodsSheet store={store} />, {
            maskClosable: true,
            animationIn: 'slideInUp',
            containerStyle: styles.atBottom,
          })
        }
      >
        <Text style={styles.countText}>
          {t('alreadySel')} <Text style={styles.number}>{totalSelected}</Text>
        </Text>
        {canShowTicked ? <IconFont name="ic_arrow_10_up2" size={12} color="#999999" /> : null}
      </TouchableOpacity>
      <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={confirm} />
    </View>
  );
});

interface TickProps {
  text: string;
  isOn: boolean;
  onPress: () => void;
}

function Tick({ text, isOn, onPress }: TickProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.tick}
      accessibilityRole="checkbox"
      aria-checked={isOn}
      onPress={onPress}
    >
      <IconFont
        name={isOn ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
        size={18}
        color={isOn ? '#FF584D' : '#C8C8C8'}
      />
      <Text style={styles.tickText}>{text}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    // The bar reaches below the button, for its drop-downs are as wide as itself.
    filterBar: { paddingRight: 80 },
    filterButton: {
      position: 'absolute',
      right: 0,
      height: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    filterText: { fontSize: ScreenScale.fontSize(13) },
    footer: {
      minHeight: 56,
      paddingHorizontal: 15,
      paddingVertical: 6,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    ticks: { gap: 2 },
    tick: { minHeight: 28, flexDirection: 'row', alignItems: 'center', gap: 6 },
    tickText: texts(theme).body,
    count: {
      flex: 1,
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 4,
    },
    countText: texts(theme).body,
    number: { color: colors.qk_primaryColor, fontWeight: '600' },
    confirm: { width: 104, height: 40 },
    atBottom: { justifyContent: 'flex-end' },
  });
}
