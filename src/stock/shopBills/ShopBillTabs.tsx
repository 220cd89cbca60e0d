import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import type { HistoryListStore } from '../../bill/history/HistoryListStore';
import type { HistoryOpening } from '../../bill/history/HistoryOpening';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { TabsView } from '../../components/filter/TabsView';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Tick } from '../../components/icons/Tick';
import { SwipeRow } from '../../components/list/SwipeRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { asSeen } from '../../core/saving/asSeen';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillCard, type ShopBillRow } from './ShopBillCard';

/** One list of bills between shops. */
export interface ShopBillTab {
  key: string;
  title: TextKey;
  // biome-ignore lint/suspicious/noExplicitAny: each list has rows of its own
  store: HistoryListStore<any>;
  placeholder: TextKey;
  // biome-ignore lint/suspicious/noExplicitAny: each list has rows of its own
  row: (item: any) => ShopBillRow;
  open: (key: string) => void;
  /** Takes a bill back, where the row may be swiped. */
  cancel?: (seen: SeenRecord) => Promise<unknown>;
  // biome-ignore lint/suspicious/noExplicitAny: each list has rows of its own
  mayCancel?: (item: any) => boolean;
  /** Does something with several of them at once. They stay ticked where it fails. */
  batch?: { title: TextKey; run: (keys: string[]) => Promise<unknown> };
}

interface Props {
  title: ReactNode;
  tabs: ShopBillTab[];
  navigation: ScreenProps['navigation'];
  /** The events after which the lists are out of date. */
  changes: readonly string[];
  firstTab?: number;
  /** What the first tab shows at first. */
  opening?: HistoryOpening;
  /** Begins a new bill; left out where the user may not. */
  onAdd?: () => void;
}

/** Lists of bills between shops, side by side: what goes out and what comes in. */
export const ShopBillTabs = observer(function ShopBillTabs(props: Props) {
  const { title, tabs, navigation, changes, firstTab = 0, opening, onAdd } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [chosenTab, setChosenTab] = useState(firstTab);
  const [chosen, setChosen] = useState<string[]>();
  const current = tabs[Math.min(chosenTab, tabs.length - 1)];
  const stores = tabs.map(({ store }) => store);

  // Before the lists load. The next visit begins anew, also one that takes this page's place.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the lists of a page stay the same
  useLayoutEffect(() => {
    if (opening) current?.store.openWith(opening);
    return () => {
      for (const store of stores) store.reset();
    };
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the lists of a page stay the same
  useEffect(() => {
    const renew = () => {
      for (const store of stores) store.reload().catch(() => undefined);
    };
    return EventBus.on(changes, renew);
  }, []);

  async function cancel(key: string) {
    const { store } = current;
    const seen = store.seen(key);
    const question = { message: t('isSureCancelBill'), showCancelBtn: true };
    if (!(await asyncConfirmAlert(question))) return;
    try {
      await withLoading(() =>
        asSeen(
          async () => current.cancel?.(seen),
          () => store.updateBill(key),
        ),
      );
      EventBus.emit(EventTypes.REFRESH_GOODS_INV);
      store.reload().catch(() => undefined);
    } catch (error) {
      showError(error);
    }
  }

  function press(key: string) {
    if (!chosen) return current.open(key);
    setChosen(chosen.includes(key) ? chosen.filter((one) => one !== key) : [...chosen, key]);
  }

  function renderItem({ item }: { item: unknown }) {
    const row = current.row(item);
    const { key } = row;
    const action = {
      text: t('cancelBill'),
      onPress: () => cancel(key),
    };
    return (
      <SwipeRow rightActions={[action]} disabled={Boolean(chosen) || !current.mayCancel?.(item)}>
        <TouchableOpacity
          style={styles.row}
          activeOpacity={0.7}
          role={chosen ? 'checkbox' : 'button'}
          aria-checked={chosen?.includes(key)}
          testID="shop-bill"
          onPress={() => press(key)}
        >
          {chosen ? (
            <View style={styles.mark}>
              <Tick isOn={chosen.includes(key)} />
            </View>
          ) : null}
          <View style={styles.card}>
            <ShopBillCard row={row} />
          </View>
        </TouchableOpacity>
      </SwipeRow>
    );
  }

  const { batch } = current ?? {};

  async function runBatch(keys: string[]) {
    try {
      await batch?.run(keys);
      setChosen(undefined);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItems={onAdd ? [t('add')] : []}
        onRightItemsClickHandler={onAdd}
      />
      <DuoContentSafeAreaView>
        {tabs.length > 1 && (
          <TabsView
            items={tabs.map(({ key, title: name }) => ({ key, item: { title: t(name) } }))}
            activeItemIndex={tabs.indexOf(current)}
            onTabItemClick={(index) => {
              setChosenTab(index);
              setChosen(undefined);
            }}
          />
        )}
        {current ? (
          <HistoryPage
            key={current.key}
            store={current.store}
            navigation={navigation}
            placeholder={t(current.placeholder)}
            searchHistoryKey={current.key}
            autoTypes={['tenantSpu', 'billNo']}
            estimatedItemSize={126}
            renderItem={renderItem}
            extraData={chosen}
            onFound={chosen ? undefined : (item) => current.open(current.row(item).key)}
            footer={
              chosen && batch ? (
                <View style={styles.choice}>
                  <Text style={styles.count}>{t('chosenCount', { count: chosen.length })}</Text>
                  <TouchableOpacity role="button" onPress={() => setChosen(undefined)}>
                    <Text style={styles.count}>{t('cancel')}</Text>
                  </TouchableOpacity>
                  <ConfirmButton
                    style={styles.confirm}
                    text={t(batch.title)}
                    disabled={!chosen.length}
                    onPress={() => runBatch(chosen)}
                  />
                </View>
              ) : undefined
            }
          />
        ) : null}
        {batch && !chosen && current.store.rowsByKey.size > 0 && (
          <TouchableOpacity role="button" style={styles.float} onPress={() => setChosen([])}>
            <Tick isOn color={colors.qk_depthBgInfoColor} />
            <Text style={styles.floatText}>{t(batch.title)}</Text>
          </TouchableOpacity>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
    mark: { justifyContent: 'center', paddingLeft: 16 },
    card: { flex: 1 },
    choice: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 20,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    count: text.body,
    confirm: { flex: 1 },
    float: {
      position: 'absolute',
      right: 20,
      bottom: 90,
      minWidth: 64,
      minHeight: 64,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 4,
      padding: 8,
      borderRadius: 32,
      backgroundColor: colors.qk_primaryButtonColor,
    },
    floatText: { ...text.caption, color: colors.qk_depthBgInfoColor },
  });
}
