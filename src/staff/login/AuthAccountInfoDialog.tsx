import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { BackPress } from '../../components/popup/BackPress';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  password: string;
  authAccount: string;
  staffName: string;
  mobile?: string;
  onConfirm: () => void;
}

/** Tells the account that somebody got, and his first password, which is shown this once. */
export const AuthAccountInfoDialog = {
  show: (props: Props) => PopupHost.show(<Info {...props} />, { maskClosable: false }),
};

function Info({ password, authAccount, staffName, mobile, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const rows = [
    [t('fullName'), staffName],
    [t('phone'), mobile],
    [t('authAccount'), authAccount],
    [t('initialPassword'), password],
  ];
  return (
    <View style={styles.card}>
      <BackPress />
      <Text style={styles.title}>{t('accountIssued')}</Text>
      {rows.map(([title, value]) =>
        value ? (
          <View key={title} style={styles.row}>
            <Text style={styles.name}>{title}</Text>
            <Text selectable style={styles.value}>
              {value}
            </Text>
          </View>
        ) : null,
      )}
      <Text style={styles.note}>{t('passwordShownOnce')}</Text>
      <ConfirmButton
        text={t('confirm')}
        onClick={async () => {
          await popup.close();
          onConfirm();
        }}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      width: 300,
      maxWidth: '100%',
      gap: 12,
      padding: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: {
      ...text.amount,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    row: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
    name: { ...text.body, color: colors.qk_tertiaryInfoColor },
    value: { ...text.body, flexShrink: 1, color: colors.qk_primaryInfoColor },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
  });
}
