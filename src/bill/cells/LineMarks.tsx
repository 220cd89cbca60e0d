import { StyleSheet, Text } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';

type Tone = 'red' | 'orange' | 'green' | 'blue';

const TONES = {
  giftMark: 'orange',
  mainReturn: 'blue',
  specialPrice: 'green',
  retailPriceMark: 'orange',
  boughtBefore: 'blue',
  timeLimitMark: 'red',
  fullReductionMark: 'red',
  countLimitMark: 'red',
  buyXFreeYMark: 'red',
  nthPieceMark: 'red',
  commonActMark: 'red',
  flashSaleMark: 'red',
} satisfies Record<string, Tone>;

/** What is special about a line: the key of its text, or a warning in words. */
export type LineMark = keyof typeof TONES | { warning: string };

export function LineMarks({ marks }: { marks: readonly LineMark[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return marks.map((mark) => {
    const [text, tone] =
      typeof mark === 'string' ? [t(mark), TONES[mark]] : [mark.warning, 'red' as const];
    return (
      <Text key={text} style={[styles.mark, styles[tone]]}>
        {text}
      </Text>
    );
  });
}

function getStyles({ colors }: Theme) {
  const tone = (color: string) => ({ color, borderColor: `${color}80` });
  return StyleSheet.create({
    mark: {
      paddingHorizontal: 4,
      borderRadius: 3,
      borderWidth: StyleSheet.hairlineWidth * 2,
      overflow: 'hidden',
      fontSize: ScreenScale.fontSize(11),
      lineHeight: 15,
    },
    red: tone(colors.qk_redColor),
    orange: tone(colors.qk_orangeColor),
    green: tone(colors.qk_greenColor),
    blue: tone(colors.qk_blueColor),
  });
}
