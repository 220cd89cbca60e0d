import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { useNewDay } from '../../components/filter/useNewDay';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { DateItem } from '../../components/picker/DateItem';
import { DatePicker } from '../../components/picker/DatePicker';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import type { Account, AccountRecord } from '../accountApi';
import { AccountRecordStore, DIRECTIONS } from './AccountRecordStore';
import { accountRecordKind, accountRecordTitle } from './accountRecordKinds';
import { balanceText } from './balanceText';
import { OrderDetailStore } from './OrderDetailStore';

interface Params {
  accId: number;
  name: string;
}

const FIRST_DAY = new Date(1970, 1, 1);

const TAB_TITLES: Record<(typeof DIRECTIONS)[number], TextKey> = {
  all: 'all',
  in: 'moneyIn',
  out: 'moneyOut',
};

/** What came to an account and went from it. */
export const AccountRecordScreen = observer(function AccountRecordScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { accId, name } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AccountRecordStore({ id: Number(accId), name }));
  const reload = () => store.reload().catch(showError);
  useNewDay({ start: store.startDate, end: store.endDate }, (start, end) => {
    store.setDate('end', DateUtl.dateFromStr(end));
    store.setDate('start', DateUtl.dateFromStr(start));
    reload();
  });

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    const stop = onMoneyMoved(renew);
    EventBus.on(EventTypes.SYNC_IN_EXP, renew);
    return () => {
      stop();
      EventBus.off(EventTypes.SYNC_IN_EXP, renew);
    };
  }, [store]);

  function onAccountChanged(account: Account) {
    store.setAccount(account);
    reload();
  }

  async function chooseAccount() {
    const { accountsStore } = stores;
    const owned = ownedNavigation(navigation);
    if (!accountsStore.listData) await accountsStore.loadAccountsList();
    if (!accountsStore.listData) return;
    owned.navigate('AccountChooseScreen', { selectedHandler: onAccountChanged });
  }

  async function open(record: AccountRecord) {
    const { finIoId, bizType } = record;
    const page = accountRecordKind(bizType)?.page;
    if (!page) return;
    if (page !== 'order') return navigation.navigate(...page(finIoId, record));
    const owned = ownedNavigation(navigation);
    try {
      const dataItem = await withLoading(() => new OrderDetailStore(finIoId).loadOrderDetail());
      owned.navigate('OrderDetailScreen', { dataItem, updateListHandler: reload });
    } catch (error) {
      showError(error);
    }
  }

  const day = (end: 'start' | 'end', value: string) => (
    <DatePicker
      value={DateUtl.dateFromStr(value)}
      minDate={FIRST_DAY}
      onOk={(date) => {
        store.setDate(end, date);
        reload();
      }}
    >
      <DateItem onPress={() => undefined}>{value}</DateItem>
    </DatePicker>
  );

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('accountRecords')} />
      <DuoContentSafeAreaView>
        <View style={styles.account}>
          <FormEditorCell title={t('account')} value={store.accName} onPress={chooseAccount} />
        </View>
        <View style={styles.period}>
          {day('start', store.startDate)}
          <Text style={styles.to}>{t('to')}</Text>
          {day('end', store.endDate)}
        </View>
        <View style={styles.sums}>
          {store.sumItems.map(({ title, value }) => (
            <View key={title} style={styles.sum}>
              <Text style={styles.note}>{title}</Text>
              <FittingText style={styles.sumValue}>{value}</FittingText>
            </View>
          ))}
        </View>
        <TabsView
          items={DIRECTIONS.map((key) => ({ key, item: { title: t(TAB_TITLES[key]) } }))}
          activeItemIndex={DIRECTIONS.indexOf(store.direction)}
          onTabItemClick={(_index, { key }) => {
            store.setDirection(key);
            reload();
          }}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => <RecordRow record={item} onPress={() => open(item)} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  record: AccountRecord;
  onPress: () => void;
}

const RecordRow = observer(function RecordRow({ record, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bizType, billNo, proDate, createdDate, money, balMoney, vxCaption } = record;
  const kind = accountRecordKind(bizType);
  const party = vxCaption?.compId;
  const title = accountRecordTitle(record);
  // A bill can stand on another day than the one on which it was written.
  const time = createdDate?.startsWith(proDate)
    ? DateUtl.dateTimeText(createdDate)
    : DateUtl.dateText(proDate);
  return (
    <Touchable
      style={styles.row}
      accessibilityRole={kind?.page ? 'button' : undefined}
      disabled={!kind?.page}
      onPress={onPress}
    >
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {party ? `${title} · ${party}` : title}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[time, vxCaption?.createdBy, billNo].filter(Boolean).join('  ')}
        </Text>
      </View>
      <View style={styles.figures}>
        <Text style={[styles.money, Number(money) < 0 && styles.loss]}>
          {money === undefined ? HIDDEN : `${money > 0 ? '+' : ''}${moneyText(money)}`}
        </Text>
        <Text style={styles.note}>
          {t('accountBalanceAfter', { money: balanceText(balMoney) })}
        </Text>
      </View>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    account: { marginTop: 10 },
    period: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      paddingVertical: 10,
    },
    to: text.body,
    sums: { ...surface, flexDirection: 'row', paddingVertical: 12, paddingHorizontal: 8 },
    sum: { flex: 1, alignItems: 'center', gap: 4, paddingHorizontal: 4 },
    sumValue: text.value,
    row: {
      ...surface,
      flexDirection: 'row',
      justifyContent: 'space-between',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
    },
    texts: { flexShrink: 1, gap: 6 },
    figures: { alignItems: 'flex-end', gap: 6 },
    name: text.value,
    note: text.note,
    money: text.amount,
    loss: { color: colors.qk_redColor },
  });
}
