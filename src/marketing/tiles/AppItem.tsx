import type { ReactElement } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import type { IconName } from '../../components/icons/IconFontSet';
import {
  type Gradient,
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

/** A function as a tile. Of several icons the first of these counts: element, glyph, picture. */
export interface MarketingAppItem {
  title: string;
  iconElement?: ReactElement;
  iconName?: IconName;
  iconBackgroundColor?: string | Gradient;
  icon?: ImageSourcePropType;
  /** In the icon's upper right corner. The element counts before the picture. */
  subIconElement?: ReactElement;
  subIcon?: ImageSourcePropType;
}

interface Props<Item extends MarketingAppItem> {
  item: Item;
  onPress: (item: Item) => void;
  style?: StyleProp<ViewStyle>;
}

function Icon({ item }: { item: MarketingAppItem }) {
  const { iconElement, iconName, iconBackgroundColor = GradientColors.purple, icon } = item;
  if (iconElement) return iconElement;
  if (iconName) return <FuncIcon name={iconName} backgroundColor={iconBackgroundColor} />;
  return icon ? <Image source={icon} style={styles.picture} /> : null;
}

export function AppItem<Item extends MarketingAppItem>({ item, onPress, style }: Props<Item>) {
  const { title } = withPropsStyles(useTheme(), getTitle);
  const { subIcon } = item;
  const isPicture = !item.iconElement && !item.iconName;
  const corner = (!isPicture && item.subIconElement) || (subIcon && <Image source={subIcon} />);
  return (
    <DebouncedTouchable
      accessibilityRole="button"
      style={[styles.tile, style]}
      onPress={() => onPress(item)}
    >
      <View>
        <Icon item={item} />
        {corner ? <View style={styles.corner}>{corner}</View> : null}
      </View>
      <FittingText style={title} numberOfLines={2}>
        {item.title}
      </FittingText>
    </DebouncedTouchable>
  );
}

const styles = StyleSheet.create({
  tile: { alignItems: 'center', gap: 8, paddingVertical: 10 },
  picture: { width: 40, height: 40 },
  corner: { position: 'absolute', top: -4, left: '60%' },
});

const getTitle = (theme: Theme) =>
  StyleSheet.create({ title: { ...texts(theme).note, textAlign: 'center', paddingHorizontal: 2 } });
