/*
 * Lays out a pressable row with a picture on the left and one or two lines of text beside it.
 * Colours and text styles come from the theme, and the caller's styles are applied after them, so
 * theirs win.
 */
import type { ReactNode } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  detailsTitle?: string | null;
  icon?: ImageSourcePropType;
  /** Drawn in place of the picture. */
  iconView?: ReactNode;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  /**
   * Goes to the box around both texts, not to the picture.
   */
  subViewStyle?: StyleProp<ViewStyle>;
}

/** A card with a picture, a title and a second line. */
export function PictureCard(props: Props) {
  const { title, detailsTitle, icon, iconView, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Only null or undefined makes iconView give way to icon; false would leave the place empty even
  // with an icon. With neither, the texts move to the left edge.
  return (
    <TouchableOpacity
      style={[styles.card, props.style]}
      accessibilityRole="button"
      onPress={onPress}
    >
      {iconView ?? (icon ? <Image source={icon} style={styles.icon} /> : null)}
      <View style={[styles.texts, props.subViewStyle]}>
        <Text style={styles.title}>{title}</Text>
        {detailsTitle ? <Text style={styles.details}>{detailsTitle}</Text> : null}
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // These styles are spread first below, so that the weight of the title and the margin of the
  // details override them.
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      height: 68,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 10,
      borderRadius: 14,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    icon: { width: 40, height: 40 },
    texts: { marginLeft: 4, flexShrink: 1 },
    title: { ...text.value, fontWeight: '500' },
    details: { ...text.note, marginTop: 5 },
  });
}
