import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Tick } from '../../components/icons/Tick';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { SVIPRankRecordDetailStore } from './SVIPRankRecordDetailStore';

interface Props {
  store: SVIPRankRecordDetailStore;
  title: string;
  onConfirm: () => void;
}

/** Asks before a rank's bill is cancelled, and whether its benefits go with it. */
export const SVIPBillCancellationModal = {
  show: (props: Props) =>
    PopupHost.show(<Question {...props} />, { unique: true, maskClosable: false }),
};

const Question = observer(function Question({ store, title, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const width = ScreenScale.useGlobalModalWidth();
  const { reclaimBenefits } = store;

  async function confirm() {
    await popup.close();
    onConfirm();
  }

  return (
    <View style={[styles.card, { width }]}>
      <Text style={styles.title}>{title}</Text>
      <Pressable
        role="checkbox"
        aria-checked={reclaimBenefits}
        style={styles.row}
        onPress={() => store.setReclaimBenefits(!reclaimBenefits)}
      >
        <View style={styles.texts}>
          <Text style={styles.label}>{t('recoverCustBenefits')}</Text>
          {store.benefits ? <Text style={styles.benefits}>{store.benefits}</Text> : null}
        </View>
        <Tick isOn={reclaimBenefits} />
      </Pressable>
      <View style={styles.buttons}>
        <DebouncedTouchable
          style={styles.button}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.cancel}>{t('no')}</Text>
        </DebouncedTouchable>
        <DebouncedTouchable style={styles.button} accessibilityRole="button" onPress={confirm}>
          <Text style={styles.confirm}>{t('voidBill')}</Text>
        </DebouncedTouchable>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      maxWidth: 360,
      overflow: 'hidden',
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, margin: 20, textAlign: 'center' },
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
    },
    texts: { flex: 1, gap: 2 },
    label: text.value,
    benefits: text.caption,
    buttons: {
      height: 50,
      flexDirection: 'row',
      marginTop: 14,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    cancel: text.name,
    confirm: { ...text.name, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
