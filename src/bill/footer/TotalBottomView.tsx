import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { IconFont } from '../../components/icons/IconFont';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { FittingText } from '../../platform/FittingText';

interface Props {
  buttonTitle: string;
  totalNum: number;
  /** What the quantity is, where it isn't just the total. */
  numTitle?: string;
  /** Left out where the user may not see money. */
  totalSum?: number;
  onPress?: () => void;
  taskStepKey?: ShownStep;
  /** Opens the sums in detail. */
  onTitleInfoClick?: () => void;
}

/** The foot of a bill: how much is on it, and the main button. */
export function TotalBottomView(props: Props) {
  const {
    buttonTitle,
    totalNum,
    numTitle = t('total'),
    totalSum,
    onPress,
    taskStepKey,
    onTitleInfoClick,
  } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <BillFooterBar
      confirmTitle={buttonTitle}
      hideSpacer
      onConfirm={onPress}
      taskStepKey={taskStepKey}
    >
      <FirstTimeHint
        style={styles.place}
        storageKey="PurchageTotalSumGuideViewVisibleKey"
        text={t('pressSumsForDetails')}
        isReady={Boolean(onTitleInfoClick)}
      >
        <TouchableOpacity
          style={styles.sums}
          accessibilityRole="button"
          disabled={!onTitleInfoClick}
          onPress={onTitleInfoClick}
        >
          <Text style={styles.num}>{numTitle + piecesText(totalNum)}</Text>
          <View style={styles.sum}>
            {totalSum === undefined ? null : (
              <FittingText style={styles.money}>{moneyText(totalSum)}</FittingText>
            )}
            {onTitleInfoClick ? (
              <IconFont name="ic_arrow_10_up" size={10} color={colors.qk_tertiaryInfoColor} />
            ) : null}
          </View>
        </TouchableOpacity>
      </FirstTimeHint>
    </BillFooterBar>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    place: { flex: 1, alignSelf: 'stretch' },
    sums: {
      flex: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      alignContent: 'center',
      columnGap: 8,
      paddingHorizontal: 16,
    },
    num: text.body,
    // On a narrow phone it has a line of its own.
    sum: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
    money: {
      ...text.title,
      flexShrink: 1,
      fontWeight: '700',
    },
  });
}
