/*
 * Shows two buttons side by side, one for the film on using the scanner and one for the film on
 * setting it up, and plays the chosen film in `PreviewVideo`. Addresses and posters come from
 * `AppConfig`, titles from the text keys. Only the setup film is wrapped as a step of the newbie
 * guide.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { PreviewVideo } from '../../components/guide/PreviewVideo';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { type TextKey, t } from '../../core/texts/i18n';

/**
 * Read once when the module loads; a later change to the configuration wouldn't reach the buttons.
 */
const { guide, setup } = AppConfig.scannerFilms;

/** Shows in a few seconds how a cloud scanner is used, and how it gets onto the shop's network. */
export function ScannerFilms() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Film title="scannerFilm" {...guide} />
      <NewbieTaskWrapper taskStepKey="cloudScannerNetConfigPreview">
        <Film title="scannerSetupFilm" {...setup} />
      </NewbieTaskWrapper>
    </View>
  );
}

/**
 * Whatever is left beside the title, the film's address and its poster, is passed on to the player
 * as it is. The title travels as a key and is translated here, for the button and for the player
 * alike.
 */
function Film({ title, ...film }: { title: TextKey; url: string; posterUrl: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      style={styles.film}
      hitSlop={6}
      accessibilityRole="button"
      onPress={() => PreviewVideo.show({ ...film, title: t(title), closeable: true })}
    >
      <View style={styles.triangle} />
      <Text style={styles.text}>{t(title)}</Text>
    </Touchable>
  );
}

/**
 * The triangle is a view without a size of its own: a coloured left border of 9 between two
 * transparent ones of 6 makes a play sign 9 wide and 12 high.
 */
function getStyles(theme: Theme) {
  const color = theme.colors.qk_primaryColor;
  return StyleSheet.create({
    row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, paddingHorizontal: 12, paddingTop: 12 },
    film: {
      minHeight: 32,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 14,
      borderRadius: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    triangle: {
      borderLeftWidth: 9,
      borderTopWidth: 6,
      borderBottomWidth: 6,
      borderLeftColor: color,
      borderTopColor: 'transparent',
      borderBottomColor: 'transparent',
    },
    text: { ...texts(theme).note, color },
  });
}
