/*
 * Shows the stock corrections as a paged list below a fixed header, for one style or for all. The
 * route's parameters decide which: they go into the list's store, which does the loading, and into
 * the usage event. From the list of one style the header leads to the list of all. The screen also
 * watches its own removal, to tell the opener when the user goes back.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PagedList } from '../../../components/list/PagedList';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { track } from '../../../core/usage/track';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { GoodsStockModifyCell } from './GoodsStockModifyCell';
import { GoodsStockModifyStore } from './GoodsStockModifyStore';

interface Params {
  /** Left out for the corrections of all goods. */
  existTenantSpuId?: number | string;
  /** Called once the user has gone back. */
  onBackHandler?: () => void;
}

/**
 * Action types of React Navigation; a removal by another type, such as a reset, doesn't call
 * onBackHandler.
 */
const GOING_BACK = ['GO_BACK', 'POP'];

/** Who corrected the stock of which goods. */
export function GoodsStockModifyScreen({ navigation, route }: ScreenProps<Params | undefined>) {
  // The button for all records pushes this screen without parameters, hence the empty object.
  const { existTenantSpuId, onBackHandler } = route.params ?? {};
  // The store is made on the first render only and keeps its rows through later ones. A changed
  // existTenantSpuId on the same page would not reach it.
  const [store] = useState(() => new GoodsStockModifyStore(existTenantSpuId));

  useEffect(() => {
    track('UA_GOODS_STATICS', {
      step: '库存调整',
      stockType: existTenantSpuId ? '单货品' : '全部',
    });
  }, [existTenantSpuId]);

  // addListener returns the function that unsubscribes, and the effect returns it as its cleanup,
  // so a new handler replaces the former one instead of adding to it.
  useEffect(
    () =>
      // The back key and a swipe lead back, too; a page that is closed from elsewhere doesn't.
      navigation.addListener('beforeRemove', ({ data: { action } }) => {
        // beforeRemove fires while the page is still there, so the handler is put off to a
        // microtask, after the running code has finished. A missing handler is fine: then()
        // ignores undefined.
        if (GOING_BACK.includes(action.type)) Promise.resolve().then(onBackHandler);
      }),
    [navigation, onBackHandler],
  );

  // The right button uses push, since the target has the same route name: a second page opens on
  // top, and going back returns to the single style.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('adjustRecord')}
        navigationRightItem={existTenantSpuId ? t('allRecords') : undefined}
        onRightClickHandler={() => navigation.push('GoodsStockModifyScreen')}
      />
      <DuoContentSafeAreaView>
        <HeaderBar />
        <SeparatorLine />
        <PagedList store={store} renderItem={({ item }) => <GoodsStockModifyCell item={item} />} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

/**
 * Stands outside the list, so it stays in place while the rows scroll.
 */
function HeaderBar() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.header}>
      <View style={styles.left}>
        <Text style={styles.title}>{t('adjuster')}</Text>
        <Text style={styles.title}>{t('timeTitle')}</Text>
      </View>
      <Text style={styles.change}>{t('adjust')}</Text>
    </View>
  );
}

/**
 * The widths and paddings follow those of GoodsStockModifyCell, so that each title stands above
 * its column.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const { note } = texts(theme);
  return StyleSheet.create({
    header: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_tertiaryBackgroundColor,
    },
    left: { flex: 1, flexDirection: 'row', gap: 8, paddingHorizontal: 16 },
    title: { ...note, flex: 1 },
    change: { ...note, width: '40%', paddingLeft: 13 },
  });
}
