import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
import { Stepper } from '../../components/form/Stepper';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { type SwipeAction, SwipeRow } from '../../components/list/SwipeRow';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { SumField } from './SumField';

interface Props {
  size: string;
  /** Of a gift, which belongs to one colour. */
  color?: string;
  num?: number;
  /** Of each colour that gets what is typed. */
  nums?: (number | undefined)[];
  /** Services have none. */
  stock?: number | string;
  /** What other bills of the same stock check have counted. */
  counted?: number;
  unit: string;
  /** No colour is chosen yet: a step asks for it. */
  disabled: boolean;
  enableNegative: boolean;
  enableGift?: boolean;
  /** The customer bought this before. */
  isFill?: boolean;
  onType?: (num: number) => void;
  onClear?: () => void;
  /** By an error it refuses the number. */
  onValueChange: (num: number) => unknown;
  onValueStepped: (step: number) => void;
  onDeletePress: () => void;
  onAddGift?: () => void;
  /** Enter was pressed. */
  onSubmit?: () => void;
  taskStepKey?: ShownStep;
  ref?: Ref<TextInput>;
}

/** The quantity of one size. */
export const SizeEditorCell = observer(function SizeEditorCell(props: Props) {
  const { size, color, num, nums = [], stock, counted, unit, disabled, isFill } = props;
  const { onAddGift, taskStepKey } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const title = [color, size].filter(Boolean).join(' ') || t('quantity');
  function remove() {
    endEditing();
    props.onDeletePress();
  }

  const actions: SwipeAction[] = [
    ...(props.enableGift && onAddGift
      ? [{ text: t('addGift'), isSafe: true, onPress: onAddGift }]
      : []),
    { text: t('delete'), onPress: remove },
  ];
  const stepper = (
    <Stepper
      style={[styles.stepper, disabled && styles.disabled]}
      title={title}
      num={num}
      onValueChange={props.onValueStepped}
    />
  );
  return (
    <SwipeRow rightActions={actions}>
      <View style={[styles.row, isFill && styles.fill]}>
        <Text style={styles.size} numberOfLines={2}>
          {title}
        </Text>
        <Text style={styles.stock} numberOfLines={2}>
          {disabled || stock === undefined ? '' : `${t('inventory')} ${inUnits(stock, unit)}`}
          {disabled || counted === undefined ? null : (
            <Text style={styles.counted}>{`  ${t('alreadyCounted', { num: counted })}`}</Text>
          )}
        </Text>
        <View style={styles.entry}>
          <SumField
            ref={props.ref}
            title={color ? `${title} ${t('gift')}` : title}
            value={num}
            nums={nums}
            unit={unit}
            negativeEnable={props.enableNegative}
            emptyToZero
            editable={!disabled}
            style={[styles.num, disabled && styles.disabled]}
            onType={props.onType}
            onClear={props.onClear}
            onChange={props.onValueChange}
            onSubmitEditing={props.onSubmit}
          />
          {taskStepKey && !disabled ? (
            <NewbieTaskWrapper
              taskStepKey={taskStepKey}
              autoDone={taskStepKey !== 'createPurBackBillSelGoodsMinus'}
            >
              {stepper}
            </NewbieTaskWrapper>
          ) : (
            stepper
          )}
        </View>
      </View>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: 8,
      paddingHorizontal: 15 * ScreenScale.marginScale(),
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    fill: { backgroundColor: colors.qk_noticeBackgroundColor },
    size: { ...text.name, minWidth: 48, paddingVertical: 8 },
    stock: {
      ...text.body,
      flexGrow: 1,
      flexShrink: 1,
      flexBasis: 48,
      color: colors.qk_tertiaryInfoColor,
    },
    counted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    // With enlarged letters it stands below its size.
    entry: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      marginLeft: 'auto',
    },
    num: { width: 64, height: '100%' },
    stepper: { marginLeft: 4 },
    disabled: { opacity: 0.35 },
  });
}
