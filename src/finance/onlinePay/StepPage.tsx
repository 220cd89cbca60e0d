import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { endEditing } from '../../components/form/endEditing';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthTitleView } from './AuthTitleView';
import { AuthTopTip } from './AuthTopTip';
import type { AuthSaveType, EPaymentStore } from './EPaymentStore';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: EPaymentStore;
  step: AuthSaveType;
  /** What is wrong with the photos. */
  fault?: string;
  children: ReactNode;
}

/** One step of a merchant's application: its photos, what they say, and the button that saves it. */
export const StepPage = observer(function StepPage(props: Props) {
  const { navigation, store, step, fault, children } = props;
  const { title, subtitle } = store.applyFlowData.find(({ type }) => type === step) ?? {};

  async function save() {
    endEditing();
    const missing = store.faultOf(step);
    if (missing) {
      Toast.show(t(missing));
      return;
    }
    try {
      await withLoading(() => store.saveShopInfo(step));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title && t(title)} />
      {fault ? <AuthTopTip title={fault} /> : null}
      <DuoContentSafeAreaView>
        <FormScroll>
          <AuthTitleView title={title ? t(title) : ''} subTitle={subtitle ? t(subtitle) : ''} />
          {children}
        </FormScroll>
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});
