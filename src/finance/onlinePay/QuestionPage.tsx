import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

interface Props {
  title: string;
  question: string;
  answers: { title: string; note: string; isChosen: boolean; onPress: () => void }[];
  children?: ReactNode;
}

/** A step of the application that asks one thing; the answer leads on. */
export function QuestionPage({ title, question, answers, children }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <Text style={styles.question}>{question}</Text>
          {answers.map((answer) => (
            <Touchable
              key={answer.title}
              style={[styles.answer, answer.isChosen && styles.chosen]}
              accessibilityRole="button"
              aria-selected={answer.isChosen}
              aria-pressed={answer.isChosen}
              accessibilityLabel={answer.title}
              onPress={answer.onPress}
            >
              <View style={styles.texts}>
                <Text style={styles.title}>{answer.title}</Text>
                <Text style={styles.note}>{answer.note}</Text>
              </View>
              <IconFont name="ic_arrow_10" size={12} color={theme.colors.qk_tertiaryInfoColor} />
            </Touchable>
          ))}
          {children}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 20, gap: 14 },
    question: { ...text.title, marginVertical: 10 },
    answer: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 18,
      borderRadius: 10,
      borderWidth: 1,
      borderColor: 'transparent',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    chosen: { borderColor: colors.qk_primaryColor },
    texts: { flex: 1, gap: 4 },
    title: text.heading,
    note: text.note,
  });
}
