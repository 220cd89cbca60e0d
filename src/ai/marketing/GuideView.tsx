/*
 * Greets the user of an empty talk with a list of what can be written and one sample question for
 * each kind. A single counter chooses the samples, so one tap on the change button moves all the
 * rows on together. Tapping a row sends its question through onSend at once, without passing
 * through the draft.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { cardColors, DIAGONAL } from './chatColors';
import type { PromptKind } from './promptKinds';
import { RobotPicture } from './RobotPicture';

interface Props {
  prompts: PromptKind[];
  /**
   * The kind travels with the question, so that the request can name it; a typed question goes
   * without one.
   */
  onSend: (question: string, kind: string) => void;
}

/** Says what can be written, and offers a question of each kind. */
export function GuideView({ prompts, onSend }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { colors } = theme;
  // Counts the taps and is never set back; each row wraps it to the length of its own options.
  const [turn, setTurn] = useState(0);

  // Taps are handled even while the keyboard is open, so the first one already sends a question
  // instead of only closing the keyboard.
  return (
    <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
      <View style={styles.card}>
        <LinearGradient colors={cardColors(theme)} {...DIAGONAL} style={styles.ground} />
        <View style={styles.robot}>
          <RobotPicture size={72} />
        </View>
        <Text style={styles.title}>{t("Hi, I'm an AI marketing assistant")}</Text>
        <Text style={styles.subtitle}>
          {t('I can generate it for you') +
            listed(
              prompts.map(({ desc }) => desc),
              '，',
            )}
        </Text>
        <View style={styles.panel}>
          <View style={styles.head}>
            <Text style={styles.heading}>{t('You can try asking me:')}</Text>
            <Touchable
              role="button"
              hitSlop={10}
              style={styles.change}
              onPress={() => setTurn(turn + 1)}
            >
              <IconFont name="ic_refresh" size={14} color={colors.qk_blueColor} />
              <Text style={styles.changeText}>{t('Make a change')}</Text>
            </Touchable>
          </View>
          {prompts.map(({ kind, options }) => {
            // The remainder keeps the index inside the list: on turn 4, a kind with three options
            // shows index 1 and a kind with five shows index 4. This needs at least one option in
            // each kind.
            const question = options[turn % options.length];
            return (
              <Touchable
                key={kind}
                role="button"
                style={styles.row}
                onPress={() => onSend(question, kind)}
              >
                <Text style={styles.question}>{question}</Text>
                <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
              </Touchable>
            );
          })}
        </View>
      </View>
    </ScrollView>
  );
}

/**
 * The robot is 72 high and starts 28 above the card, so 44 of it lie inside; the card's top
 * padding of 52 leaves 8 before the title. The content's top padding of 36 makes room for the part
 * that sticks out. The gradient has round corners of its own because the card doesn't clip, which
 * lets the robot overhang. On wide screens the content stops at 792, which leaves 760 for the card
 * between the side paddings. The question's flex takes the free width and keeps the arrow at the
 * row's end.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: {
      width: '100%',
      maxWidth: 792,
      alignSelf: 'center',
      paddingHorizontal: 16,
      paddingTop: 36,
      paddingBottom: 16,
    },
    card: { padding: 16, paddingTop: 52 },
    ground: { ...StyleSheet.absoluteFill, borderRadius: 16 },
    robot: { position: 'absolute', top: -28, left: 16 },
    title: text.title,
    subtitle: { ...text.body, marginTop: 6 },
    panel: {
      marginTop: 16,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 8 },
    heading: text.heading,
    change: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    changeText: { ...text.note, color: colors.qk_blueColor },
    row: {
      minHeight: 44,
      marginTop: 10,
      paddingHorizontal: 12,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      borderRadius: 10,
      backgroundColor: colors.qk_primaryFillColor,
    },
    question: { ...text.body, flex: 1 },
  });
}
