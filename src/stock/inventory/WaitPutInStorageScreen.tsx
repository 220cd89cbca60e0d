/*
 * Lists goods that are still awaited, grouped by supplier and then by style, with the quantities
 * ordered and not yet delivered. The page makes one store and hands it down to its parts. Search
 * and sorting first set their value in the store and then reload, since the request is built from
 * what the store holds. Opening a style only flips a key in the store and needs no request,
 * because colours and sizes come with the list.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { IconFont } from '../../components/icons/IconFont';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { variantText } from '../../core/texts/variantText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import {
  type WaitingOrder,
  type WaitingStyle,
  type WaitingSupplier,
  WaitPutInStorageStore,
} from './WaitPutInStorageStore';

/**
 * Used both to choose the picture's source and to draw it, so that the two sizes stay in step.
 */
const PICTURE = 40;

/** What was ordered and is still to come. */
export const WaitPutInStorageScreen = observer(function WaitPutInStorageScreen({
  title,
}: GoodsPageProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WaitPutInStorageStore());
  // For reloads that the user has caused by searching or sorting: a failure is shown.
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    // Nobody on this page asked for this reload, so its failure stays silent, unlike that of
    // `reload` above.
    const follow = () => store.reload().catch(() => undefined);
    const changes = [EventTypes.SYNC_PURCHASE_ORDER, EventTypes.SYNC_PUR_ORDER_DELIVER];
    // What `on` gives back serves as the effect's cleanup, so the listener goes when the page
    // does.
    return EventBus.on(changes, follow);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        <View style={styles.search}>
          <SearchView
            hint={t('searchByProviderDresscode')}
            historyKey="waitStorage"
            onTextChange={(text) => {
              // The text has to be in the store before the reload, which could otherwise ask for
              // the previous one.
              store.setSearchToken(text);
              reload();
            }}
          />
        </View>
        <HeaderBar store={store} onChange={reload} />
        <PagedList
          store={store}
          ItemSeparatorComponent={() => <View style={styles.gap} />}
          renderItem={({ item }) => <RecordContainerCell store={store} model={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The parts take the store itself and not values from it, so that each observer follows what it
 * reads on its own.
 */
interface StoreProps {
  store: WaitPutInStorageStore;
}

/** Both quantities of the whole list; a tap puts it in their order. */
const HeaderBar = observer(function HeaderBar(props: StoreProps & { onChange: () => void }) {
  const { store, onChange } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Each key does double duty: it picks the figure from `sumInfo` and is the order that the store
  // sends. So 'totalNum' shows `sumInfo.totalNum` and, when tapped first, asks for 'totalNum
  // desc'.
  const columns: [WaitingOrder, string][] = [
    ['totalNum', t('orderedNum')],
    ['unDeliverNum', t('unDeliverNum')],
  ];
  return (
    <View style={styles.sums}>
      {columns.map(([key, name]) => {
        const isChosen = store.orderBy === key;
        // A column that isn't chosen points down because a tap on it begins with the greatest. At
        // the start both arrows point down, and just the colour tells that 'unDeliverNum' is the
        // chosen one.
        const arrow = isChosen && store.isAscending ? 'ic_arrow_10_up' : 'ic_arrow_10_down';
        const color = isChosen ? colors.qk_primaryColor : colors.qk_quaternaryInfoColor;
        // While the sums are unknown a placeholder stands in for the figure; a sum that is known
        // but lacks this field counts as 0.
        return (
          <TouchableOpacity
            key={key}
            style={styles.sum}
            accessibilityRole="button"
            aria-selected={isChosen}
            aria-pressed={isChosen}
            onPress={() => {
              // Sorting sends nothing by itself, hence the call after it. From 'unDeliverNum
              // desc', a tap on the same column gives 'unDeliverNum asc', and one on the other
              // gives 'totalNum desc'.
              store.sort(key);
              onChange();
            }}
          >
            <Text style={styles.note}>{name}</Text>
            <Text style={styles.figure}>
              {store.isUnknown ? UNKNOWN_SUM : (store.sumInfo[key] ?? 0)}
            </Text>
            <IconFont name={arrow} size={12} color={color} />
          </TouchableOpacity>
        );
      })}
    </View>
  );
});

interface GroupProps extends StoreProps {
  model: WaitingSupplier;
}

/** The goods of one supplier, with what they come to. */
const RecordContainerCell = observer(function RecordContainerCell({ store, model }: GroupProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The totals are the supplier's own fields as the server gave them; they aren't added up from
  // `details` here.
  const { id, provider, totalNum, unDeliverNum, details } = model;
  return (
    <View style={styles.group}>
      <View style={styles.row}>
        <Text style={styles.provider} numberOfLines={1}>
          {provider || t('provider')}
        </Text>
        <Text style={styles.head}>{t('orderedNum')}</Text>
        <Text style={styles.head}>{t('unDeliverNum')}</Text>
      </View>
      {details.map((style) => (
        <StyleRows key={style.tenantSpuId} store={store} supplierId={id} style={style} />
      ))}
      <View style={styles.row}>
        <Text style={[styles.total, styles.first]}>{t('total')}</Text>
        <Text style={styles.total}>{totalNum}</Text>
        <Text style={styles.total}>{unDeliverNum}</Text>
      </View>
    </View>
  );
});

interface StyleProps extends StoreProps {
  /**
   * Needed just for the key below, as the style itself doesn't know whose group it stands in.
   */
  supplierId: number;
  style: WaitingStyle;
}

/** A style; a tap lists its colours and sizes. */
const StyleRows = observer(function StyleRows({ store, supplierId, style }: StyleProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tenantSpuId, name, code, totalNum, unDeliverNum, skus } = style;
  // The same style can be awaited from two suppliers. Style 12 is '7_12' under supplier 7 and
  // '8_12' under supplier 8, so opening one leaves the other closed.
  const key = `${supplierId}_${tenantSpuId}`;
  // Kept in the store and not in the component's state, so a row that is mounted again is still
  // open.
  const isOpen = store.open.has(key);
  // The rows of a style are siblings in the group, without a view around them. In `skus` the
  // quantities stay together in `nums`, because `totalNum` and `unDeliverNum` already name those
  // of the whole style.
  return (
    <>
      <TouchableOpacity
        style={styles.row}
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={() => store.toggle(key)}
      >
        <KZImageView
          name={name}
          style={styles.picture}
          source={goodsPicture(style, PICTURE).source}
          userInteractionEnabled={false}
        />
        <View style={styles.names}>
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
          <Text style={styles.note}>{code}</Text>
        </View>
        <Text style={styles.num}>{totalNum}</Text>
        <Text style={styles.num}>{unDeliverNum}</Text>
      </TouchableOpacity>
      {isOpen
        ? skus.map(({ colorId, sizeId, vxCaption, ...nums }) => (
            <View key={`${colorId}_${sizeId}`} style={[styles.row, styles.sku]}>
              <Text style={[styles.note, styles.first]}>
                {variantText(vxCaption?.colorId, vxCaption?.sizeId)}
              </Text>
              <Text style={styles.num}>{nums.totalNum}</Text>
              <Text style={styles.num}>{nums.unDeliverNum}</Text>
            </View>
          ))
        : null}
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Shared by headings, figures and totals, so that they line up: two columns of 20% each, with
  // the rest left to the first one. `as const` keeps the literal types, which the style types ask
  // for; a plain string wouldn't fit them.
  const column = { width: '20%' as const, textAlign: 'right' as const };
  // `first` undoes the width and alignment of a column, so it has to come last in a style array,
  // as in `[styles.total, styles.first]`: the later entry wins.
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    gap: { height: 10 },
    sums: {
      flexDirection: 'row',
      marginBottom: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: {
      flex: 1,
      height: 48,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
    },
    figure: text.heading,
    group: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      paddingVertical: 6,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    sku: { backgroundColor: colors.qk_quaternaryBackgroundColor },
    provider: { ...text.heading, flex: 1 },
    head: { ...text.caption, ...column },
    first: { flex: 1, width: 'auto', textAlign: 'left' },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    names: { flex: 1, gap: 2, marginLeft: 10 },
    name: { ...text.value, fontWeight: '500' },
    note: text.note,
    num: { ...text.value, ...column },
    total: { ...text.note, ...column, fontWeight: '700' },
  });
}
