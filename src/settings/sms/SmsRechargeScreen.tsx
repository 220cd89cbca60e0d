import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { documents } from '../../platform/documents';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { SmsRechargeStore } from './SmsRechargeStore';

/** Shows how many text messages the unit can still send, and sells it more. */
export const SmsRechargeScreen = observer(function SmsRechargeScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new SmsRechargeStore());
  const { rechargeOptions, rechargeItem } = store;
  const { unreached } = stores.commonStore;

  // Whoever comes back from the pay page may have more than before.
  useEffect(
    () =>
      navigation.addListener('focus', () => {
        if (store.isLoaded) store.loadSmsBalance().catch(showError);
      }),
    [navigation, store],
  );

  async function buy() {
    const { navigate } = ownedNavigation(navigation);
    const { data } = await withLoading(() => store.onRecharge());
    navigate('WebScreen', { url: data.val });
  }

  async function showChanges() {
    const { navigate } = ownedNavigation(navigation);
    const uri = await withLoading(async () =>
      documents.download(await store.loadRecordUrl(), 'smsChanges.pdf'),
    );
    navigate('PDFScreen', { source: { uri }, title: t('smsChanges') });
  }

  return (
    <SettingPage title={t('smsRecharge')} source={store}>
      {() => (
        <>
          <View style={styles.balance}>
            <Text style={styles.label}>{t('smsLeft')}</Text>
            <Text style={styles.figure}>{store.currentSmsCount}</Text>
          </View>
          {unreached.sms ? (
            <Text style={styles.note}>{unreached.sms}</Text>
          ) : (
            <>
              <ChoiceRows
                title={t('smsPackages')}
                value={rechargeItem.id}
                options={rechargeOptions.map(({ id, title }) => ({ key: id, title }))}
                onChange={(id) => store.choose(id)}
              />
              <FormFooter text={t('buyNow')} onClick={() => buy().catch(showError)} />
            </>
          )}
          <ListViewTextArrowCell
            title={t('smsChanges')}
            tapHandler={() => showChanges().catch(showError)}
          />
        </>
      )}
    </SettingPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    balance: {
      alignItems: 'center',
      paddingVertical: 24,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    label: text.note,
    note: { ...text.note, padding: 16 },
    figure: { ...text.figure, marginTop: 8 },
  });
}
