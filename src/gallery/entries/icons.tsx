/*
 * Draws a catalogue of the icons: a few glyphs in coloured boxes, then the full glyph set, the
 * named configurations and the line icons. The last three sections are generated from the imported
 * collections, so an icon added there appears here without a change. Colours come from the current
 * theme, and each generated cell has a one-line caption with its name.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { iconNames } from '../../components/icons/IconFontSet';
import * as lineIcons from '../../components/icons/lineIcons';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { GradientColors, SolidColors, useTheme } from '../../components/theme/ThemeKit';
import { Section } from '../Section';

/**
 * px is exported beside the icon components but is a sizing helper. Taking it out leaves an object
 * of components to loop over; otherwise the Line icons section would try to render px as one.
 */
const { px, ...icons } = lineIcons;

/**
 * The third box appends 1A to the orange as an alpha byte, 26 of 255 or about 10%, which works as
 * long as that colour is a six-digit hex string. In the IconConfigs section the config is spread
 * after color, so a colour of its own replaces the theme's.
 */
export default function Icons() {
  const { colors } = useTheme();
  // Built during render because the colour depends on the theme, while the font size stays in the
  // static styles.
  const caption = [styles.caption, { color: colors.qk_tertiaryInfoColor }];
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Section title="In a box" style={styles.wrap}>
        <IconFont
          name="Quillo"
          size={26}
          color="#ffffff"
          circle
          viewSize={48}
          backgroundColor={colors.gradientColor}
        />
        <IconFont
          name="shouye-maihuo"
          size={22}
          color="#ffffff"
          circle
          viewSize={48}
          backgroundColor={GradientColors.red1}
        />
        <IconFont
          name="shouye-kehu"
          size={22}
          color={SolidColors.orange}
          viewSize={48}
          radius={12}
          backgroundColor={`${SolidColors.orange}1A`}
        />
      </Section>
      <Section title="Glyphs" style={styles.wrap}>
        {iconNames.map((name) => (
          <View key={name} style={styles.cell}>
            <IconFont name={name} size={24} color={colors.qk_primaryInfoColor} />
            <Text style={caption} numberOfLines={1}>
              {name}
            </Text>
          </View>
        ))}
      </Section>
      <Section title="IconConfigs" style={styles.wrap}>
        {Object.entries(IconConfigs).map(([name, config]) => (
          <View key={name} style={styles.cell}>
            <IconFont color={colors.qk_primaryInfoColor} {...config} />
            <Text style={caption} numberOfLines={1}>
              {name}
            </Text>
          </View>
        ))}
      </Section>
      <Section title="Line icons" style={styles.wrap}>
        {Object.entries(icons).map(([name, Icon]) => (
          <View key={name} style={styles.cell}>
            <Icon size={px(24)} color={[colors.qk_primaryInfoColor, colors.qk_primaryColor]} />
            <Text style={caption} numberOfLines={1}>
              {name.slice(4)}
            </Text>
          </View>
        ))}
      </Section>
    </ScrollView>
  );
}

/**
 * Cells have a fixed width and push their content to the bottom, so captions in a row line up
 * under icons of different heights.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: 32 },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  cell: { width: 68, minHeight: 48, alignItems: 'center', justifyContent: 'flex-end', gap: 6 },
  caption: { fontSize: ScreenScale.fontSize(10) },
});
