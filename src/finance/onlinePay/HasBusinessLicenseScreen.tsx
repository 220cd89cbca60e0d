/*
 * Asks whether the applicant has a business licence and opens the application form with the
 * answer. Mounting fills the shared draft from what the bank holds, unless something was written
 * already; a tap then puts 1 or 0 into that draft and moves on.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { QuestionPage } from './QuestionPage';

/** Where a new application begins. */
export const HasBusinessLicenseScreen = observer(function HasBusinessLicenseScreen({
  navigation,
}: ScreenProps) {
  const store = stores.onlinePayApplyStore;
  const { hasBusinessLicense } = store.application;
  const { link } = texts(useTheme());

  useEffect(() => stores.onlinePayApplyStore.startEditing(), []);

  const answer = (has: number) => ({
    isChosen: hasBusinessLicense === has,
    onPress() {
      // change() marks the draft as changed even for an equal value, and startEditing() would then
      // no longer refill it. So tapping the answer that is chosen already just leads on.
      if (hasBusinessLicense !== has) store.change({ hasBusinessLicense: has });
      navigation.navigate('OnlinePayApplyScreen', { mode: 0 });
    },
  });
  return (
    <QuestionPage
      title={t('openOnlinePay')}
      question={t('hasBusinessLicense')}
      answers={[
        { title: t('hasLicense'), note: t('hasLicenseNote'), ...answer(1) },
        { title: t('hasNoLicense'), note: t('hasNoLicenseNote'), ...answer(0) },
      ]}
    >
      <Text
        style={link}
        accessibilityRole="link"
        onPress={() => navigation.navigate('BusinessLicenseTipScreen')}
      >
        {t('businessLicenseInfo')}
      </Text>
    </QuestionPage>
  );
});
