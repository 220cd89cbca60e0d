import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { formRowStyles } from './formRowStyles';
import { HintMark } from './HintMark';
import { RequiredMark } from './RequiredMark';

export interface FormRowProps {
  title?: string;
  titleTextStyle?: StyleProp<TextStyle>;
  onTitlePress?: () => void;
  /** A second line under the title. */
  extraTitle?: string;
  extraTitleStyle?: StyleProp<TextStyle>;
  value?: string | number | null;
  valueStyle?: StyleProp<TextStyle>;
  placeholder?: string;
  placeholderTextColor?: string;
  required?: boolean;
  /** Marks the row as wrong. */
  isWrong?: boolean;
  hintMessage?: string;
  docId?: string;
  subTitleView?: ReactNode;
  subTitleHidden?: boolean;
  subTitleTextStyle?: StyleProp<TextStyle>;
  showSeparator?: boolean;
  /** Drawn at the right end, after the value. */
  accessoryView?: ReactNode;
  arrowHidden?: boolean;
  hideArrow?: boolean;
  arrowShow?: boolean;
  editable?: boolean;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  itemStyle?: StyleProp<ViewStyle>;
  /** Drawn at the right in place of the value. */
  children?: ReactNode;
}

/** The row that form rows stand on. With `onPress` it can be tapped and shows an arrow. */
export function FormEditorBaseCell1(props: FormRowProps) {
  const theme = useTheme();
  const row = withPropsStyles(theme, formRowStyles);
  const styles = withPropsStyles(theme, getStyles);
  const { onPress, editable = true, children, value, placeholder } = props;
  const canPress = Boolean(onPress) && editable;
  const arrowHidden = props.arrowHidden || props.hideArrow || props.arrowShow === false;
  const hasValue = value !== undefined && value !== null && value !== '';

  const content = (
    <View style={[row.row, props.isWrong && styles.wrong, props.itemStyle]}>
      <View style={styles.titles}>
        <View style={styles.titleLine}>
          {props.required ? <RequiredMark /> : null}
          <Text style={[row.title, props.titleTextStyle]} onPress={props.onTitlePress}>
            {props.title}
          </Text>
          {props.hintMessage ? <HintMark message={props.hintMessage} docId={props.docId} /> : null}
          {props.subTitleHidden ? null : props.subTitleView}
        </View>
        {props.extraTitle ? (
          <Text style={[styles.extraTitle, props.extraTitleStyle]}>{props.extraTitle}</Text>
        ) : null}
      </View>
      {children ?? (
        <Text
          style={[
            hasValue ? row.value : row.placeholder,
            hasValue
              ? props.valueStyle
              : props.placeholderTextColor && { color: props.placeholderTextColor },
          ]}
        >
          {hasValue ? value : placeholder}
        </Text>
      )}
      {props.accessoryView}
      {canPress && !arrowHidden ? (
        <IconFont
          name="ic_arrow_10"
          size={10}
          color={theme.colors.qk_tertiaryInfoColor}
          style={row.arrow}
        />
      ) : null}
    </View>
  );

  return (
    <View style={[props.showSeparator && styles.separator, props.style]}>
      {canPress ? (
        <TouchableOpacity accessibilityRole="button" onPress={onPress}>
          {content}
        </TouchableOpacity>
      ) : (
        content
      )}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    titles: { flexShrink: 1, marginRight: 12 },
    titleLine: { flexDirection: 'row', alignItems: 'center' },
    extraTitle: { ...text.caption, marginTop: 4 },
    separator: {
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    wrong: { borderLeftWidth: 3, borderLeftColor: colors.qk_redColor },
  });
}
