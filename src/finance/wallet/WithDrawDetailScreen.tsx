import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { cardText } from './cardText';
import { showServiceQRCode } from './showServiceQRCode';
import { WithDrawDetailStore } from './WithDrawDetailStore';
import type { Withdrawal } from './walletApi';
import { withdrawalState } from './withdrawalState';

/** How far one withdrawal is. */
export const WithDrawDetailScreen = observer(function WithDrawDetailScreen({
  route,
}: ScreenProps<Partial<Withdrawal> | undefined>) {
  const id = route.params?.id ?? '';
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WithDrawDetailStore(route.params));
  const { unread } = useReading(() => store.getWithdrawDetailInfo(id), {
    subject: id,
  });

  const { createdDate = '', updatedDate = '', billNo = '', money, state = 0 } = store.withdrawal;
  const stages = [
    {
      title: t('withdrawalSent'),
      note: DateUtl.dateTimeText(createdDate),
      isPassed: Boolean(billNo),
    },
    { title: t('withdrawalUnderWay'), note: t('withdrawalTakesTime'), isPassed: Boolean(billNo) },
    {
      title: t(withdrawalState(state || 1)),
      note: state ? DateUtl.dateTimeText(updatedDate) : '',
      isPassed: state !== 0,
    },
  ];

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('withDrawDetail')} />
      <DuoContentSafeAreaView>
        {unread ?? (
          <ScrollView>
            <View style={styles.progress}>
              <Text style={styles.money}>{money === undefined ? '' : moneyText(money)}</Text>
              {stages.map(({ title, note, isPassed }, index) => (
                <View key={title} style={styles.stage}>
                  <View style={styles.track}>
                    <View style={[styles.dot, isPassed && styles.passed]} />
                    {index < stages.length - 1 ? <View style={styles.line} /> : null}
                  </View>
                  <View style={styles.stageTexts}>
                    <Text style={styles.title}>{title}</Text>
                    <Text style={styles.note}>{note}</Text>
                  </View>
                </View>
              ))}
              <SecondaryButton
                isSmall
                style={styles.service}
                text={t('contactService')}
                onPress={showServiceQRCode}
              />
            </View>
            <ListViewTextArrowCell
              title={t('withdrawableTo')}
              value={cardText(store.bankCardInfo)}
              arrowHidden
            />
            <ListViewTextArrowCell
              title={t('createTime')}
              value={DateUtl.dateTimeText(createdDate)}
              arrowHidden
            />
            <ListViewTextArrowCell title={t('billNumber')} value={billNo} arrowHidden />
          </ScrollView>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    progress: {
      marginTop: 20,
      marginBottom: 10,
      padding: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    money: { ...text.figure, marginBottom: 16 },
    stage: { flexDirection: 'row', gap: 12, minHeight: 56 },
    track: { width: 10, alignItems: 'center' },
    dot: {
      width: 10,
      height: 10,
      marginTop: 5,
      borderRadius: 5,
      backgroundColor: colors.qk_quaternaryInfoColor,
    },
    passed: { backgroundColor: colors.qk_greenColor },
    line: { flex: 1, width: 1, marginTop: 4, backgroundColor: colors.qk_primaryBorderColor },
    stageTexts: { flex: 1, gap: 2 },
    title: text.value,
    note: text.note,
    service: { alignSelf: 'flex-end' },
  });
}
