/*
 * Asks whether the licence is a three-in-one and goes on to the photos with either answer. It
 * writes 1 or 0 into the draft shared with the form before it, and doesn't start that draft
 * itself.
 */
import { observer } from 'mobx-react-lite';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { QuestionPage } from './QuestionPage';

/** An older licence goes with a tax registration of its own. */
export const HasThreeBusinessLicenseScreen = observer(function HasThreeBusinessLicenseScreen({
  navigation,
}: ScreenProps) {
  const store = stores.onlinePayApplyStore;
  const { hasThreeLicenseTotal } = store.application;
  // With 1 in the draft, answer(1) is shown as chosen and answer(0) isn't; a value that is neither
  // leaves both open.
  const answer = (has: number) => ({
    isChosen: hasThreeLicenseTotal === has,
    onPress() {
      if (hasThreeLicenseTotal !== has) store.change({ hasThreeLicenseTotal: has });
      navigation.navigate('OnlinePayCredentialUploadScreen');
    },
  });
  return (
    <QuestionPage
      title={t('businessLicense')}
      question={t('isThreeInOne')}
      answers={[
        { title: t('threeInOne'), note: t('threeInOneNote'), ...answer(1) },
        { title: t('notThreeInOne'), note: t('notThreeInOneNote'), ...answer(0) },
      ]}
    />
  );
});
