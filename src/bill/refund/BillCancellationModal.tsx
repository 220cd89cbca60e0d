import { useContext, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Tick } from '../../components/icons/Tick';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** What else goes back with a bill, by the field of the bill that tells of it. */
const effects = [
  { field: 'usedCoupon', choice: 'returnChecked', label: 'returnUsedCoupons' },
  { field: 'hasGrantCoupon', choice: 'invalidChecked', label: 'invalidateGrantedCoupons' },
  { field: 'hasBillGroupon', choice: 'revokeGroupon', label: 'revokeGrouponUse' },
  { field: 'hasBilledCash', choice: 'deleteBilledCash', label: 'deleteBilledCash' },
] as const;

type Choice = (typeof effects)[number]['choice'];
type CancellationChoices = Record<Choice, boolean>;

interface Props {
  item: { [Field in (typeof effects)[number]['field']]?: unknown };
  title: string;
  onConfirmCb: (choices: CancellationChoices) => void;
}

/** Asks which effects of a bill end with it. */
export const BillCancellationModal = {
  show(props: Props) {
    PopupHost.show(<Question {...props} />, { unique: true, maskClosable: false });
  },
};

function Question({ item, title, onConfirmCb }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  const [choices, setChoices] = useState(
    () =>
      Object.fromEntries(
        effects.map(({ field, choice }) => [choice, Boolean(item[field])]),
      ) as CancellationChoices,
  );

  return (
    <View style={[styles.card, { width }]}>
      <Text style={styles.title}>{title}</Text>
      {effects
        .filter(({ field }) => item[field])
        .map(({ choice, label }) => (
          <Pressable
            key={choice}
            role="checkbox"
            aria-checked={choices[choice]}
            style={styles.row}
            onPress={() => setChoices({ ...choices, [choice]: !choices[choice] })}
          >
            <Text style={styles.label}>{t(label)}</Text>
            <Tick isOn={choices[choice]} />
          </Pressable>
        ))}
      <View style={styles.buttons}>
        <Pressable role="button" style={styles.button} onPress={() => popup.close()}>
          <Text style={styles.cancel}>{t('no')}</Text>
        </Pressable>
        <View style={styles.divider} />
        <Pressable
          role="button"
          style={styles.button}
          onPress={() => {
            popup.close();
            onConfirmCb(choices);
          }}
        >
          <Text style={styles.confirm}>{t('voidBill')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    card: {
      maxWidth: 360,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: {
      ...text.heading,
      maxWidth: '85%',
      alignSelf: 'center',
      marginVertical: 20,
      textAlign: 'center',
    },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      paddingVertical: 8,
    },
    label: { ...text.value, flex: 1 },
    buttons: {
      flexDirection: 'row',
      height: 50,
      marginTop: 12,
      borderTopWidth: line,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    divider: { width: line, backgroundColor: colors.qk_popBorderColor },
    cancel: text.name,
    confirm: { ...text.name, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
