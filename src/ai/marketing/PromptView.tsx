/*
 * Shows a prompt's description and below it a button for each of its questions. Pressing one hands
 * the question and the prompt's kind to onSend; nothing is kept here, so what follows is up to the
 * caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { PromptKind } from './promptKinds';

interface Props {
  prompt: PromptKind;
  /** Another question is being answered. */
  disabled: boolean;
  /**
   * Gets the question's full text, not its index, along with the kind it belongs to.
   */
  onSend: (question: string, kind: string) => void;
}

/** The questions of one kind, to choose from. */
export function PromptView({ prompt, disabled, onSend }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The question's text serves as the React key too, so the questions within one prompt have to
  // differ from each other.
  const { kind, desc, options } = prompt;
  return (
    <View style={styles.view}>
      <Text style={styles.title}>{desc}</Text>
      {options.map((question) => (
        <Touchable
          key={question}
          role="button"
          style={[styles.row, disabled && styles.faded]}
          disabled={disabled}
          onPress={() => onSend(question, kind)}
        >
          <Text style={styles.question}>{question}</Text>
        </Touchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  // A row grows with a long question, as 44 is only its least height. The faded style is laid over
  // the row while disabled, so the buttons look as inactive as they are.
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    view: { gap: 8 },
    title: text.heading,
    row: {
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: 12,
      paddingVertical: 8,
      borderRadius: 10,
      backgroundColor: colors.qk_primaryFillColor,
    },
    faded: { opacity: 0.5 },
    question: { ...text.body, color: colors.qk_blueColor },
  });
}
