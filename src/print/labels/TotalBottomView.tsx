import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { SlideModal } from '../../components/picker/SlideModal';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { dealPrintError } from '../dealPrintError';
import type { ChosenLabels } from './ChosenLabels';
import { SelectedLabelsSheet } from './SelectedLabelsSheet';

interface Props {
  chosen: ChosenLabels;
  isAllSelected: boolean;
  onToggleAll: () => void;
}

const LABEL_STEPS = ['printLabelEntry', 'printLabelSelectSource', 'printLabelDone'] as const;

/** Chooses all that is listed, shows what is chosen, and prints it. */
export const TotalBottomView = observer(function TotalBottomView(props: Props) {
  const { chosen, isAllSelected, onToggleAll } = props;
  const { totalPrintCount, isPrinting, printNumMap } = chosen;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  async function print() {
    if (!totalPrintCount) {
      AppAlert.alert(t('hint'), t('pleaseSelectNeedPrintGoods'));
      return;
    }
    try {
      if (!(await chosen.print())) return;
      Toast.success(t('labelsSent'));
      NewbieTaskManager.shared().report(...LABEL_STEPS);
    } catch (error) {
      await dealPrintError(error as Error);
    }
  }

  const showSelected = () =>
    SlideModal.show(<SelectedLabelsSheet chosen={chosen} />, { slideModalType: 'bottom' });

  return (
    <View style={styles.bar}>
      <CheckBoxText text={t('selectAll')} value={isAllSelected} onValueChange={onToggleAll} />
      <TouchableOpacity style={styles.chosen} accessibilityRole="button" onPress={showSelected}>
        <Text style={styles.chosenText}>
          {t('alreadySel')} <Text style={styles.number}>{printNumMap.size}</Text>
        </Text>
        <IconFont name="ic_arrow_10_up2" size={12} color={colors.qk_tertiaryInfoColor} />
      </TouchableOpacity>
      <NewbieTaskWrapper taskStepKey="printLabelSelectSource" isAbove autoDone={false}>
        <ConfirmButton
          style={styles.print}
          text={t('print') + counted(totalPrintCount)}
          disabled={isPrinting}
          onClick={print}
        />
      </NewbieTaskWrapper>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 49 * ScreenScale.heightScale(),
      paddingHorizontal: 15,
      paddingVertical: 6,
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      alignItems: 'center',
      columnGap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    chosen: {
      flexGrow: 1,
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 4,
    },
    chosenText: text.body,
    number: { color: colors.qk_primaryInfoColor, fontWeight: '600' },
    print: { width: 120 },
  });
}
