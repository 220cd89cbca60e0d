import { cloneElement, isValidElement, type ReactElement, type ReactNode, useContext } from 'react';
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { SlideModal } from '../../components/picker/SlideModal';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { writtenDays } from '../../core/texts/writtenDay';
import { formatDate } from './formatDate';
import { PeriodDate } from './PeriodDate';

type DateLike = Date | string;

export interface DateRange {
  start: DateLike;
  end: DateLike;
}

interface PanelProps {
  value?: DateRange;
  /** The days as "2026-03-05". */
  onOk: (range: { start: string; end: string }) => void;
  /** The panel was closed, with or without a choice. */
  onCancel?: () => void;
}

interface TriggerProps {
  value?: DateRange;
  onPress?: () => void;
}

interface Props extends PanelProps {
  triggerStyle?: StyleProp<ViewStyle>;
  /** What opens the panel, or a function that draws it. Without it there is a box with the range. */
  children?: ReactNode | ((props: TriggerProps) => ReactElement<TriggerProps>);
}

/** Asks for a first and a last day. */
export function DateRangePicker({ children, triggerStyle, ...panel }: Props) {
  const { value } = panel;
  const onPress = () => DateRangePicker.show(panel);
  if (typeof children === 'function') return cloneElement(children({ value }), { onPress });
  if (isValidElement<TriggerProps>(children)) {
    return cloneElement(children, { onPress, value, ...children.props });
  }
  return children ? null : <RangeBox value={value} style={triggerStyle} onPress={onPress} />;
}

DateRangePicker.show = ({ onCancel, ...props }: PanelProps) =>
  SlideModal.show(<RangePanel {...props} />, {
    slideModalType: 'bottom',
    onModalDidHidden: onCancel,
  });

function RangePanel({ value, onOk }: PanelProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const popup = useContext(PopupContext);
  const range = value && {
    startDate: formatDate(value.start) || undefined,
    endDate: formatDate(value.end) || undefined,
  };
  return (
    <PeriodDate
      range={range}
      style={[styles.panel, { paddingBottom: bottom }]}
      onConfirmMoment={(start, end) =>
        onOk({ start: formatDate(start.toDate()), end: formatDate(end.toDate()) })
      }
      onConfirm={() => popup.close()}
      onCancel={() => popup.close()}
    />
  );
}

function RangeBox({ value, style, onPress }: TriggerProps & { style?: StyleProp<ViewStyle> }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const days = value && writtenDays(formatDate(value.start), formatDate(value.end));
  return (
    <Touchable hitSlop={4} role="button" style={[styles.box, style]} onPress={onPress}>
      <Text style={styles.text}>{days ?? t('selectDateRange')}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    panel: {
      width: '100%',
      maxWidth: 560,
      alignSelf: 'center',
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      overflow: 'hidden',
    },
    box: {
      minHeight: 36,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryFillColor,
    },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
  });
}
