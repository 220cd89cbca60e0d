import { useContext, useState } from 'react';
import { StyleSheet, Text, TextInput } from 'react-native';
import { FlashingText } from '../../components/form/FlashingText';
import { plainField } from '../../components/form/plainField';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { ClearingCard } from './ClearingCard';

interface Props {
  shopName: string;
  /** What will be gone. */
  parts: string[];
  onConfirm: () => void;
}

/** Has the name of the shop typed, so that nobody clears it by a slip of the thumb. */
export const ClearDataRemindView = {
  show: (props: Props) => PopupHost.show(<RemindView {...props} />, { maskClosable: false }),
};

function RemindView({ shopName, parts, onConfirm }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [typed, setTyped] = useState('');
  const [refusals, setRefusals] = useState(0);

  async function handleConfirm() {
    if (typed.trim() !== shopName) {
      setRefusals(refusals + 1);
      return;
    }
    await popup.close();
    onConfirm();
  }

  return (
    <ClearingCard title={t('clearData')} canConfirm={Boolean(typed)} onConfirm={handleConfirm}>
      <Text style={styles.info}>
        {t('clearedParts')}
        <Text style={styles.highlight}>{listed(parts)}</Text>
      </Text>
      <Text style={styles.question}>
        {t('typeShopName')}
        <Text style={{ color: colors.qk_primaryColor }}>{shopName}</Text>
      </Text>
      <TextInput
        autoFocus
        style={styles.input}
        accessibilityLabel={t('shopName')}
        placeholder={shopName}
        placeholderTextColor={colors.qk_quaternaryInfoColor}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={handleConfirm}
      />
      <Text style={styles.error}>{refusals ? t('wrongShopName') : ''}</Text>
      <FlashingText key={refusals} flashing style={styles.warning}>
        {t('clearingIsFinal')}
      </FlashingText>
    </ClearingCard>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    info: { ...text.body, marginTop: 14 },
    highlight: { fontWeight: '600', color: colors.qk_primaryColor },
    question: { ...text.body, marginTop: 14, fontWeight: '600', color: colors.qk_primaryInfoColor },
    input: {
      ...text.value,
      ...plainField,
      height: 50,
      marginTop: 10,
      paddingHorizontal: 12,
      borderRadius: 6,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    error: { ...text.caption, minHeight: 18, marginTop: 4, color: colors.qk_redColor },
    warning: { ...text.body, textAlign: 'center', color: colors.qk_redColor },
  });
}
