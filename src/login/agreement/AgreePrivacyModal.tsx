import { useContext } from 'react';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { t } from '../../core/texts/i18n';
import { AgreementBox } from './AgreementBox';
import { AgreementLinks } from './AgreementLinks';

export interface DocumentNavigation {
  navigate(name: string, params?: object): void;
}

interface Props {
  navigation: DocumentNavigation;
  confirm: () => void;
  handleBackHandler: () => void;
}

function Prompt(props: Props) {
  const { navigation, confirm, handleBackHandler } = props;
  const popup = useContext(PopupContext);

  async function openDocument(isAgreement: boolean) {
    await popup.close();
    navigation.navigate('ServiceAgreementScreen', {
      type: isAgreement ? 1 : 2,
      backHandler: () => AgreePrivacyModal.show(navigation, confirm, handleBackHandler),
    });
  }

  return (
    <AgreementBox
      title={t('agreementPromptTitle')}
      tip={t('viewAndAgreePrivacyProxy')}
      declineText={t('cancel')}
      agreeText={t('agree')}
      onDecline={() => popup.close()}
      onAgree={async () => {
        await popup.close();
        confirm();
      }}
    >
      <BackPress onBack={handleBackHandler} />
      <AgreementLinks lead={t('haveReadAndAgree')} onOpen={openDocument} />
    </AgreementBox>
  );
}

/** Asks for the acceptance that a login needs. */
export const AgreePrivacyModal = {
  async show(navigation: DocumentNavigation, confirm: () => void, handleBackHandler: () => void) {
    await PopupHost.hide();
    PopupHost.show(<Prompt {...{ navigation, confirm, handleBackHandler }} />, {
      unique: true,
      maskClosable: false,
    });
  },
};
