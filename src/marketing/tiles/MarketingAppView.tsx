import type { ReactElement } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import type { IconName } from '../../components/icons/IconFontSet';
import { TodoTypeIcon } from '../../components/icons/TodoTypeIcon';
import {
  type Gradient,
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { AppItem, type MarketingAppItem } from './AppItem';

interface Props<Item extends MarketingAppItem> {
  title?: string;
  subTitle?: string;
  iconName?: IconName;
  iconBackgroundColor?: string | Gradient;
  /** In place of the title's icon. */
  customTitleIcon?: ReactElement;
  /** A link at the right end of the title. */
  navRightItem?: { title: string; onPress: () => void };
  items: readonly Item[];
  onItemPress: (item: Item) => void;
}

/** A card of functions, four in a row. */
export function MarketingAppView<Item extends MarketingAppItem>(props: Props<Item>) {
  const { title = t('app'), subTitle, customTitleIcon, navRightItem, items, onItemPress } = props;
  const { iconName = 'yingxiao-yingyong-biaoti' } = props;
  const { iconBackgroundColor = GradientColors.purple } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        {customTitleIcon ?? <TodoTypeIcon name={iconName} backgroundColor={iconBackgroundColor} />}
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.subTitle} numberOfLines={1}>
          {subTitle}
        </Text>
        {navRightItem ? (
          <DebouncedTouchable
            accessibilityRole="button"
            hitSlop={10}
            onPress={navRightItem.onPress}
          >
            <Text style={styles.link}>{navRightItem.title}</Text>
          </DebouncedTouchable>
        ) : null}
      </View>
      <View style={styles.tiles}>
        {items.map((item) => (
          <AppItem key={item.title} item={item} style={styles.tile} onPress={onItemPress} />
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      padding: 12,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 4 },
    title: text.heading,
    subTitle: { ...text.caption, flex: 1 },
    link: text.link,
    tiles: { flexDirection: 'row', flexWrap: 'wrap' },
    tile: { width: '25%' },
  });
}
