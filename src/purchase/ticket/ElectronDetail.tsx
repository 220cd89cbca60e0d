import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { DeviceEventEmitter, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { captioned } from '../../core/texts/punctuation';
import { inUnits } from '../../core/texts/unitText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ElectronDetailStore, type ReceiptParams } from './ElectronDetailStore';
import { receiptTitle } from './receiptTitle';
import { seeCorrection } from './seeCorrection';
import { TextTable } from './TextTable';
import { TraceCard } from './TraceCard';
import { takeInReceipt } from './takeInReceipt';
import { takeInText } from './takeInText';
import { ticketStateText } from './ticketState';

/** After these its goods are in stock or ordered, or its supplier has changed it. */
const CHANGES = [
  EventTypes.SYNC_IN_STORE,
  EventTypes.SYNC_PURCHASE_ORDER,
  EventTypes.SYNC_CHAIN_BILL,
];

/** A supplier's bill: its goods, its figures, its parcel, and the way into stock. */
export const ElectronDetail = observer(function ElectronDetail({
  navigation,
  route,
}: ScreenProps<ReceiptParams | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ElectronDetailStore(route.params ?? {}));
  const { receipt, main, params } = store;
  const { toTakeInAnew } = main;
  const isReturn = Boolean(main.backNum) && !main.salesNum;

  const { unread } = useReading(() => store.electronDetails());

  const renew = useRenewal(() => store.electronDetails());

  useEffect(() => {
    const follow = () => {
      renew();
      DeviceEventEmitter.emit('receiptAdd', true);
    };
    for (const change of CHANGES) EventBus.on(change, follow);
    return () => {
      for (const change of CHANGES) EventBus.off(change, follow);
      store.close();
    };
  }, [store, renew]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(receiptTitle(params.type))}
        navigationRightItem={receipt && t('goodsPictures')}
        onRightClickHandler={() =>
          navigation.navigate('OneKeyDownloadDetailTicketDetailScreen', { billId: main.billId })
        }
      />
      {receipt ? (
        <DuoContentSafeAreaView>
          <ScrollView contentContainerStyle={styles.cards}>
            {params.showTraceInfo ? <TraceCard store={store} /> : null}
            <View style={[styles.card, styles.head]}>
              <View style={styles.column}>
                <Text style={styles.body}>{captioned(t('billNo'), main.billNo ?? '')}</Text>
                <Text style={styles.body}>{captioned(t('customer'), main.compName ?? '')}</Text>
                <Text
                  style={[
                    styles.body,
                    (main.doneFlag === 0 || Boolean(main.correctedFlag)) && styles.open,
                  ]}
                >
                  {ticketStateText({ doneFlag: 1, ...main })}
                </Text>
              </View>
              <View style={styles.column}>
                <Text style={styles.body}>{captioned(t('ticketClerk'), main.opName ?? '')}</Text>
                <Text style={styles.body}>
                  {captioned(t('date'), DateUtl.dateText(main.proDate))}
                </Text>
              </View>
            </View>
            {store.goodsList.map((goods) => (
              <GoodsCard key={goods.id} {...goods} />
            ))}
            {store.verifiedTexts.length ? (
              <View style={styles.card}>
                <TextTable
                  header={[t('writeOffNo'), t('date'), t('writeOffType'), t('money'), t('num')]}
                  rows={store.verifiedTexts}
                  widths={[104, 80, 50, 70, 34]}
                />
              </View>
            ) : null}
            {[store.sellList, store.payList, store.accountDetail].map((figures) =>
              figures.length ? (
                <View key={figures[0].title} style={styles.figures}>
                  {figures.map(({ title, value }) => (
                    <ListViewTextArrowCell
                      key={title}
                      title={title}
                      value={value}
                      valueTextStyle={styles.figure}
                      style={styles.figureRow}
                      tapEnable={false}
                      arrowHidden
                      subTitleHidden
                    />
                  ))}
                </View>
              ) : null,
            )}
          </ScrollView>
          {main.doneFlag === 0 || main.markedBy ? (
            <FormFooter
              text={t(takeInText(isReturn))}
              onClick={() => takeInReceipt(navigation, store)}
            />
          ) : null}
          {toTakeInAnew ? (
            <FormFooter
              text={t('seeCorrection')}
              onClick={() => seeCorrection(navigation, toTakeInAnew)}
            />
          ) : null}
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});

function GoodsCard(goods: ElectronDetailStore['goodsList'][number]) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, imgUrl, urls, num, unit, sizes, tableData } = goods;
  return (
    <View style={styles.card}>
      <View style={styles.goods}>
        <KZImageView name={name} source={imgUrl} urls={urls} />
        <View style={styles.column}>
          <Text style={styles.name}>
            {`${name} `}
            <Text style={styles.note}>{code}</Text>
          </Text>
          <Text style={styles.body}>{unit ? inUnits(num, unit) : piecesText(num)}</Text>
        </View>
      </View>
      <TextTable
        header={[stores.commonStore.spec1.name, ...sizes]}
        rows={tableData}
        widths={[80, 46]}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { backgroundColor: colors.qk_secondaryBackgroundColor, borderRadius: 10 };
  return StyleSheet.create({
    cards: { gap: 10, padding: 10 },
    card: { ...surface, padding: 12, gap: 12 },
    head: { flexDirection: 'row' },
    column: { flex: 1, gap: 8 },
    goods: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    name: text.name,
    note: text.note,
    body: text.body,
    open: { color: colors.qk_orangeColor },
    figures: { ...surface, overflow: 'hidden', paddingVertical: 6 },
    figureRow: { minHeight: 34, paddingLeft: 12 },
    figure: { ...text.caption, color: colors.qk_primaryInfoColor },
  });
}
