import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import { IconFont, type IconFontProps } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  icon?: ImageSourcePropType;
  /** Drawn in place of the picture. */
  iconConfig?: IconFontProps;
  title: string;
}

export function IconTextView({ icon, iconConfig, title }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      {iconConfig ? (
        <IconFont
          viewSize={32}
          radius={16}
          {...iconConfig}
          style={[styles.icon, iconConfig.style]}
        />
      ) : (
        <Image source={icon} style={styles.icon} />
      )}
      <Text style={styles.title}>{title}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { flex: 1, flexDirection: 'row', alignItems: 'center' },
    icon: { width: 32, height: 32, borderRadius: 16, marginRight: 8 },
    title: { ...text.amount, fontWeight: 'bold' },
  });
}
