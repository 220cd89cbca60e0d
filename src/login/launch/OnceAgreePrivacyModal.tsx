/*
 * Asks for consent to the agreements in a box with two answers and links to both texts. It settles
 * nothing itself: an answer goes to agreeAction, an opened link to jumpDetailAction, and closing
 * the popup is left to the caller. The one piece of state here is a refusal, which adds a red
 * notice to the box.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { BackPress } from '../../components/popup/BackPress';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { AgreementBox } from '../agreement/AgreementBox';
import { AgreementLinks } from '../agreement/AgreementLinks';

interface Props {
  /** Opens the service agreement, or the privacy policy. */
  jumpDetailAction: (isAgreement: boolean) => void;
  /**
   * True for consent, false for a refusal.
   */
  agreeAction: (agreed: boolean) => void;
}

/** Stands before the first start: nothing is sent or stored without the user's consent. */
export function OnceAgreePrivacyModal({ jumpDetailAction, agreeAction }: Props) {
  const { colors } = useTheme();
  const [isDeclined, setIsDeclined] = useState(false);
  return (
    <AgreementBox
      title={t('welcomeToProduct')}
      tip={t('consentTip')}
      declineText={t('disagree')}
      agreeText={t('agreeAndGoOn')}
      onDecline={() => {
        // A refusal doesn't close the box from here, so the notice tells whoever still sees it why
        // nothing goes on.
        setIsDeclined(true);
        agreeAction(false);
      }}
      onAgree={() => agreeAction(true)}
    >
      <BackPress />
      <AgreementLinks lead={t('pleaseRead')} onOpen={jumpDetailAction} />
      {isDeclined && (
        <Text
          role="alert"
          style={{ marginTop: 12, fontSize: ScreenScale.fontSize(14), color: colors.qk_redColor }}
        >
          {t('consentNeeded')}
        </Text>
      )}
    </AgreementBox>
  );
}
