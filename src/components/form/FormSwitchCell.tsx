import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { HintMark } from './HintMark';
import { LabelledSwitch } from './LabelledSwitch';

interface Props {
  title: string;
  value: boolean;
  onValueChange?: (value: boolean) => void;
  onValueChanged?: (value: boolean) => void;
  editable?: boolean;
  readOnly?: boolean;
  subTitle?: ReactNode;
  /** Drawn under the title. */
  subTitleView?: ReactNode;
  hintMessage?: string;
  docId?: string;
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
}

export function FormSwitchCell(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { title, value, subTitleView, hintMessage, docId } = props;
  const readOnly = props.readOnly || props.editable === false;

  function handleChange(next: boolean) {
    props.onValueChange?.(next);
    props.onValueChanged?.(next);
  }

  return (
    <View style={[styles.row, props.style]}>
      <LabelledSwitch
        style={styles.titles}
        value={value}
        disabled={readOnly}
        onValueChange={handleChange}
        accessibilityLabel={title}
      >
        <View style={styles.titleLine}>
          <Text style={[styles.title, props.titleStyle]} numberOfLines={2}>
            {title}
          </Text>
          {hintMessage ? <HintMark message={hintMessage} docId={docId} /> : null}
          {props.subTitle}
        </View>
        {subTitleView}
      </LabelledSwitch>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    titles: { flex: 1, alignSelf: 'stretch', justifyContent: 'center', marginRight: 12 },
    titleLine: { flexDirection: 'row', alignItems: 'center' },
    title: { ...text.label, flexShrink: 1 },
  });
}
