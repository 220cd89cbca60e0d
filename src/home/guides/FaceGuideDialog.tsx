import { useContext } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { IconName } from '../../components/icons/IconFontSet';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { GuideDialog } from './GuideDialog';

interface Options {
  icon: IconName;
  title: string;
  message: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Offers to log in with face or fingerprint from now on. */
export const FaceGuideDialog = {
  show(options: Options) {
    PopupHost.show(<FaceGuide {...options} />, { maskClosable: false });
  },
};

function FaceGuide({ icon, title, message, onConfirm, onCancel }: Options) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const answers = (answer: () => void) => async () => {
    await popup.close();
    answer();
  };
  return (
    <GuideDialog
      icon={icon}
      title={title}
      confirmText={t('switchOn')}
      cancelText={t('notNow')}
      onConfirm={answers(onConfirm)}
      onCancel={answers(onCancel)}
    >
      <Text style={styles.message}>{message}</Text>
    </GuideDialog>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    message: { ...text.label, textAlign: 'center' },
  });
}
