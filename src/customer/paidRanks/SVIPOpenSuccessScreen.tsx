import { ScrollView, StyleSheet, View } from 'react-native';
import type { BillResult } from '../../bill/editor/BillResult';
import { BillSuccessView } from '../../bill/success/BillSuccessView';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Says which rank a customer has bought. */
export function SVIPOpenSuccessScreen({
  navigation,
  route,
}: ScreenProps<{ data: BillResult; rankName: string }>) {
  const { data, rankName } = route.params;
  const rows = [
    [t('billno'), data.billNo],
    [t('customer'), data.customer],
    [t('paidRank'), rankName],
    [t('payway'), data.payway],
    [t('businessTime'), DateUtl.dateText(data.date)],
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('billIsSaved')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <BillSuccessView title={t('paidRankOpened')} />
          <View style={styles.rows}>
            {rows.map(([title, value]) => (
              <FormEditorCell key={title} title={title} value={value} readOnly />
            ))}
          </View>
          <OnlinePayInvitation />
        </ScrollView>
        <FormFooter text={t('finish')} onClick={() => navigation.goBack()} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

const styles = StyleSheet.create({
  content: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingBottom: 14 },
  rows: {
    marginHorizontal: 14,
    overflow: 'hidden',
    borderBottomLeftRadius: 15,
    borderBottomRightRadius: 15,
  },
});
