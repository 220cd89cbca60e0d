import type { ReactNode } from 'react';
import {
  Pressable,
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
import { Switch } from './Switch';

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
      <Pressable
        // The switch says it all to who can't see the row.
        accessible={false}
        focusable={false}
        disabled={readOnly}
        style={styles.titles}
        onPress={() => handleChange(!value)}
      >
        <View style={styles.titleLine}>
          <Text style={[styles.title, props.titleStyle]} numberOfLines={2}>
            {title}
          </Text>
          {hintMessage ? <HintMark message={hintMessage} docId={docId} /> : null}
          {props.subTitle}
        </View>
        {subTitleView}
      </Pressable>
      <Switch
        value={value}
        disabled={readOnly}
        onValueChange={handleChange}
        accessibilityLabel={title}
      />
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
