/*
 * Shows a guide to photographing tickets: a title, a block of good examples and a block of bad
 * ones. Both blocks are drawn by Examples from the lists RIGHT and WRONG, and isRight alone
 * switches icon, colour and sign between them. It reads no store and loads nothing; pictures come
 * with the app and words through t.
 */
import { Image, StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';

/**
 * Each picture is the number that require gives for a bundled image, as Image takes it for its
 * source. The caption doubles as the React key in Examples, so it must not occur twice within one
 * list.
 */
const RIGHT: [picture: number, caption: TextKey][] = [
  [require('../../resource/img/appMarket/getGoods/example_correct.png'), 'ticketPhotoWhole'],
];
/**
 * Typed after RIGHT, so both lists keep one shape and Examples can take either.
 */
const WRONG: typeof RIGHT = [
  [require('../../resource/img/appMarket/getGoods/example_error1.png'), 'ticketPhotoCut'],
  [require('../../resource/img/appMarket/getGoods/example_error2.png'), 'ticketPhotoBlurred'],
  [require('../../resource/img/appMarket/getGoods/example_error3.png'), 'ticketPhotoDark'],
  [require('../../resource/img/appMarket/getGoods/example_error4.png'), 'ticketPhotoTilted'],
];

/** Where nothing was got yet: how a ticket is photographed so that it can be read. */
export function GetGoodsEmptyDiary() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.guide}>
      <Text style={styles.title}>{t('diaryIsEmpty')}</Text>
      <Text style={styles.subtitle}>{t('diaryGuide')}</Text>
      <Examples title="ticketPhotoRight" examples={RIGHT} isRight>
        <Text style={styles.note}>{t('ticketPhotoHint')}</Text>
        <Text style={[styles.note, styles.important]}>{t('ticketPhotoReadable')}</Text>
      </Examples>
      <Examples title="ticketPhotoWrong" examples={WRONG} />
    </View>
  );
}

/**
 * Without isRight the block counts as a list of mistakes. Children are placed after the last
 * picture, inside the same wrapping row.
 */
interface ExamplesProps {
  title: TextKey;
  examples: typeof RIGHT;
  isRight?: boolean;
  children?: React.ReactNode;
}

function Examples({ title, examples, isRight, children }: ExamplesProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Icon and colour are chosen from the same flag; the colour also fills the badge on each
  // picture, so heading and badges always agree.
  const icon = isRight ? 'ic_success' : 'ic_warning';
  const { colors } = useTheme();
  const color = isRight ? colors.qk_greenColor : colors.qk_redColor;
  return (
    <View style={styles.block}>
      <View style={styles.head}>
        <IconFont name={icon} size={16} color={color} />
        <Text style={styles.heading}>{t(title)}</Text>
      </View>
      <View style={styles.examples}>
        {examples.map(([picture, caption]) => (
          <View key={caption} style={styles.example}>
            <Image source={picture} style={styles.picture} resizeMode="contain" />
            <View style={[styles.badge, { backgroundColor: color }]}>
              <Text style={styles.sign}>{isRight ? '✓' : '×'}</Text>
            </View>
            <Text style={styles.caption}>{t(caption)}</Text>
          </View>
        ))}
        {children ? <View style={styles.notes}>{children}</View> : null}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The badge is a circle because its radius of 9 is half of its 18. It hangs over the picture's
  // corner: the 84 wide picture is centred in 92 and starts at 4, while the badge reaches from -2
  // to 16. The notes take the width left in the row, and wrap below when less than 120 remains.
  return StyleSheet.create({
    guide: { gap: 10, padding: 16 },
    title: { ...text.heading, textAlign: 'center' },
    subtitle: { ...text.note, textAlign: 'center' },
    block: {
      gap: 12,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    heading: text.value,
    examples: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
    example: { width: 92, alignItems: 'center', gap: 6 },
    picture: { width: 84, height: 112, borderRadius: 6 },
    badge: {
      position: 'absolute',
      top: -6,
      left: -2,
      width: 18,
      height: 18,
      borderRadius: 9,
      alignItems: 'center',
      justifyContent: 'center',
    },
    sign: { fontSize: 12, lineHeight: 16, fontWeight: '700', color: '#fff' },
    caption: { ...text.caption, textAlign: 'center' },
    notes: { flex: 1, minWidth: 120, justifyContent: 'center', gap: 8 },
    note: text.note,
    important: { color: colors.qk_orangeColor },
  });
}
