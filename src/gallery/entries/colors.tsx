/*
 * Paints the current theme as a scrolling page of samples, so that a change to a colour, gradient
 * or font size can be seen at once. Sample text comes first, one line per font role, then
 * captioned swatches of the theme's named colours, then the gradients and solid accents without
 * captions. The lists are built from the entries of the theme objects, so a new entry shows up
 * here without an edit. Nothing is stored: the page is drawn again from whatever useTheme returns.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { GradientColors, SolidColors, useTheme } from '../../components/theme/ThemeKit';
import { Section } from '../Section';

export default function Colors() {
  const { colors } = useTheme();
  // The two gradients are spread into LinearGradient as props and would not work as a
  // backgroundColor, so they are taken out before the rest is listed. Whatever stays in named is
  // painted as a plain colour. Its caption loses the first three characters: qk_primaryInfoColor
  // is shown as primaryInfoColor.
  const { gradientColor, chromeColor, listShadow, ...named } = colors;
  const caption = { fontSize: ScreenScale.fontSize(12), color: colors.qk_secondaryInfoColor };
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Section title="Font roles">
        {Object.values(FontType).map((role) => (
          <Text
            key={role}
            style={{ fontSize: ScreenScale.font(role), color: colors.qk_primaryInfoColor }}
          >
            {`${role}  女装连衣裙 ¥1,288.50`}
          </Text>
        ))}
      </Section>
      <Section title="Theme colours" style={styles.wrap}>
        {Object.entries(named).map(([name, color]) => (
          <View key={name} style={styles.named}>
            <View
              style={[
                styles.patch,
                { backgroundColor: color, borderColor: colors.qk_primaryBorderColor },
              ]}
            />
            <Text style={caption} numberOfLines={1}>
              {name.slice(3)}
            </Text>
          </View>
        ))}
      </Section>
      <Section title="Accents" style={styles.wrap}>
        <LinearGradient {...gradientColor} style={styles.button}>
          <Text style={{ color: colors.qk_depthBgInfoColor, fontSize: ScreenScale.fontSize(16) }}>
            确认收款
          </Text>
        </LinearGradient>
        <LinearGradient {...chromeColor} style={styles.patch} />
        {Object.entries(GradientColors).map(([name, gradient]) => (
          <LinearGradient key={name} {...gradient} style={styles.patch} />
        ))}
        {Object.entries(SolidColors).map(([name, color]) => (
          <View key={name} style={[styles.patch, { backgroundColor: color }]} />
        ))}
      </Section>
    </ScrollView>
  );
}

/**
 * The transparent border of patch keeps swatches without a border colour the same size as the
 * theme colours, which override it later in their style array.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: 32 },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  named: { flexDirection: 'row', alignItems: 'center', gap: 8, width: 160 },
  patch: {
    width: 28,
    height: 28,
    borderRadius: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
  },
  button: {
    width: '100%',
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
