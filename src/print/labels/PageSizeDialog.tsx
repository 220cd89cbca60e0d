import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PopupContext } from '../../components/popup/ModalContainer';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';

interface Props {
  /** Stays with the page for the next time. */
  typed: { width: string; high: string };
  onConfirm: (width: number, high: number) => void;
}

function problemOf(text: string, missing: TextKey, wrong: TextKey): TextKey | undefined {
  if (!text) return missing;
  return /^\d+$/.test(text) && Number(text) > 0 ? undefined : wrong;
}

/** Asks how large the labels are, in millimetres. */
export const PageSizeDialog = observer(function PageSizeDialog({ typed, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, high } = typed;
  const type = (change: Partial<Props['typed']>) => runInAction(() => Object.assign(typed, change));

  function confirm() {
    const problem =
      problemOf(width, 'pleaseInputWidth', 'widthMustBeWhole') ??
      problemOf(high, 'pleaseInputHeight', 'heightMustBeWhole');
    if (problem) {
      Toast.show(t(problem));
      return;
    }
    popup.close();
    onConfirm(Number(width), Number(high));
  }

  return (
    <View style={styles.card}>
      <Text style={styles.title}>{t('customSize')}</Text>
      <Touchable
        style={styles.close}
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={() => popup.close()}
      >
        <IconFont name="ic_close" size={12} color="#ffffff" />
      </Touchable>
      <SizeField
        autoFocus
        title={t('labelWidth')}
        hint={t('pleaseInputWidth')}
        value={width}
        onChange={(text) => type({ width: text })}
      />
      <SizeField
        title={t('labelHeight')}
        hint={t('pleaseInputHeight')}
        value={high}
        onChange={(text) => type({ high: text })}
      />
      <ConfirmButton style={styles.button} title={t('confirm')} onPress={confirm} />
    </View>
  );
});

interface FieldProps {
  title: string;
  hint: string;
  value: string;
  onChange: (text: string) => void;
  autoFocus?: boolean;
}

function SizeField({ title, hint, value, onChange, autoFocus }: FieldProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View>
      <Text style={styles.label}>{title}</Text>
      <NumberInput
        style={styles.input}
        accessibilityLabel={title}
        autoFocus={autoFocus}
        keyboardType="number-pad"
        maxLength={3}
        placeholder={hint}
        placeholderTextColor={colors.qk_quaternaryInfoColor}
        value={value}
        onChangeText={onChange}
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
      padding: 20,
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    close: {
      position: 'absolute',
      top: 12,
      right: 12,
      width: 24,
      height: 24,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#f2d14e',
    },
    label: { ...text.note, marginTop: 14, marginBottom: 6 },
    input: {
      ...text.value,
      ...plainField,
      height: 42,
      paddingHorizontal: 10,
      borderWidth: 1,
      borderRadius: 6,
      borderColor: colors.qk_primaryBorderColor,
    },
    button: { marginTop: 20 },
  });
}
