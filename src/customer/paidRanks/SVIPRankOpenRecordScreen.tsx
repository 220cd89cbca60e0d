import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { accountsOf } from '../../bill/history/dealOriginalBillToShow';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { isUnpaidOnline } from '../../bill/payment/onlineWays';
import { DateUtl } from '../../core/numbers/DateUtl';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CardRow } from '../cardLists/CardRow';
import type { RankSale } from './paidRankApi';
import { SVIPRankRecordStore } from './SVIPRankRecordStore';

function tagOf({ flag, payways = [] }: RankSale) {
  if (flag < 0) return { text: t('voided'), status: 'error' };
  return payways.some(isUnpaidOnline) ? { text: t('cardUnpaid'), status: 'warning' } : undefined;
}

/** The bills that sold paid ranks. */
export const SVIPRankOpenRecordScreen = observer(function SVIPRankOpenRecordScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new SVIPRankRecordStore());
  const open = (orderId: number) =>
    navigation.navigate('SVIPRankOpenRecordDetailScreen', {
      orderId,
      refreshListHander: () => store.reload().catch(() => undefined),
    });
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('rankRecords')} />
      <DuoContentSafeAreaView>
        <HistoryPage
          store={store}
          navigation={navigation}
          placeholder={t('searchPayments')}
          searchHistoryKey="SVIPRankOpenRecordScreen"
          autoTypes={['billNo', 'customer']}
          onFound={({ id }) => open(id)}
          renderItem={({ item, index }) => (
            <View style={index === 0 && styles.first}>
              <CardRow
                title={seenCustomer(item.vxCaption?.compId)}
                lines={[
                  item.svipName,
                  item.billNo,
                  DateUtl.dateText(item.proDate),
                  accountsOf(item.payways),
                ]}
                figure={moneyText(item.totalMoney)}
                tag={tagOf(item)}
                onPress={() => open(item.id)}
              />
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  first: { paddingTop: 10 },
});
