/*
 * Shows how to photograph a ticket, with four small drawings of photos that fail. Each drawing is
 * built from plain views: a shared paper with text bars, altered by the overrides of its WRONG
 * entry and, for one of them, partly covered. The guide adds a text from the common store when
 * there is one.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';

/** How a ticket looks on a photo that can't be read: drawn, since nobody's paper serves as a warning. */
const WRONG: { caption: TextKey; paper: object; cover?: object }[] = [
  { caption: 'contentOcclusion', paper: {}, cover: { top: 8, width: 30, height: 20 } },
  { caption: 'blurOrWrinkle', paper: { opacity: 0.35 } },
  { caption: 'nonHorizontalShooting', paper: { transform: [{ rotate: '24deg' }] } },
  { caption: 'receiptDamage', paper: { height: 26, borderBottomLeftRadius: 16 } },
];

/**
 * Widths of the text bars on the paper. They serve as React keys too, so no two may be equal, and
 * they have to fit into the 31 that the paper's width of 36 leaves after its left padding of 5.
 */
const LINES = [24, 18, 26, 14];

/**
 * An entry's paper style comes after the shared one and wins. For 'receiptDamage' the height falls
 * from 46 to 26: the bars start at 7, 15, 23 and 31, so the fourth lies outside and is cut off by
 * the hidden overflow. The cover is a sibling of the paper, placed against the frame, so overrides
 * such as opacity or rotation on the paper wouldn't touch it.
 */
export function WrongCase() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.cases}>
      {WRONG.map(({ caption, paper, cover }) => (
        <View key={caption} style={styles.case}>
          <View style={styles.frame}>
            <View style={[styles.paper, paper]}>
              {LINES.map((width) => (
                <View key={width} style={[styles.text, { width }]} />
              ))}
            </View>
            {cover ? <View style={[styles.cover, cover]} /> : null}
          </View>
          <FittingText style={styles.caption} numberOfLines={2}>
            {t(caption)}
          </FittingText>
        </View>
      ))}
    </View>
  );
}

/** How to photograph a ticket so that it can be read. */
export const OcrGuide = observer(function OcrGuide() {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Read during render, so that the observer can follow it; an empty value draws no line.
  const { reader } = stores.commonStore.unreached;
  return (
    <View style={styles.guide}>
      <Text style={styles.title}>{t('scanTicketGuide')}</Text>
      {reader ? <Text style={styles.limit}>{reader}</Text> : null}
      <WrongCase />
    </View>
  );
});

/**
 * Paper, bars and cover have fixed colours, so the drawn ticket looks alike in every theme, while
 * the frame and the texts follow the theme.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    guide: {
      marginTop: 10,
      marginHorizontal: 12,
      marginBottom: 10,
      padding: 16,
      gap: 14,
      borderRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    limit: text.body,
    cases: { flexDirection: 'row', justifyContent: 'space-evenly' },
    case: { flex: 1, alignItems: 'center', gap: 6 },
    frame: {
      width: 60,
      height: 60,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_quaternaryFillColor,
    },
    paper: {
      width: 36,
      height: 46,
      gap: 5,
      paddingTop: 7,
      paddingLeft: 5,
      overflow: 'hidden',
      backgroundColor: '#FFFFFF',
    },
    text: { height: 3, backgroundColor: '#9AA0A6' },
    cover: { position: 'absolute', borderRadius: 10, backgroundColor: '#C9946B' },
    caption: { ...text.caption, paddingHorizontal: 2, textAlign: 'center' },
  });
}
