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
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  textName: string;
  textValue?: string | number | null;
  onArrowClick?: () => void;
  /** False makes it a plain information row. */
  editMode?: boolean;
  arrowShow?: boolean;
  /** Shows the arrow and no value. */
  arrowShowOnly?: boolean;
  numberOfLines?: number;
  withOutTouchView?: boolean;
  itemStyle?: StyleProp<ViewStyle>;
  textNameStyle?: StyleProp<TextStyle>;
  textValueStyle?: StyleProp<TextStyle>;
  arrowStyle?: StyleProp<ViewStyle>;
}

export function TextWithArrowView(props: Props) {
  const { editMode = true, arrowShow = true, numberOfLines = 1, withOutTouchView } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const row = (
    <View style={[styles.row, props.itemStyle]}>
      <Text style={[styles.name, props.textNameStyle]}>{props.textName}</Text>
      <Text style={[styles.value, props.textValueStyle]} numberOfLines={numberOfLines}>
        {props.arrowShowOnly ? '' : props.textValue}
      </Text>
      {editMode && arrowShow ? (
        <IconFont
          name="ic_arrow_10"
          size={10}
          color={theme.colors.qk_tertiaryInfoColor}
          style={[styles.arrow, props.arrowStyle]}
        />
      ) : null}
    </View>
  );
  if (withOutTouchView || !editMode) return row;
  return (
    <TouchableOpacity accessibilityRole="button" onPress={props.onArrowClick}>
      {row}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 46 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.value, flexShrink: 1 },
    value: { ...text.label, flexGrow: 1, flexShrink: 1, marginLeft: 12, textAlign: 'right' },
    arrow: { marginLeft: 8 },
  });
}
