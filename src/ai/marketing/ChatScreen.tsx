/*
 * Draws a talk out of one ChatStore that lives as long as the mounted screen. Questions reach the
 * store by a tap in the guide, by the quick actions, which only offer a choice, and by the input
 * toolbar, which is handed the store itself. The store then changes its messages, and the observer
 * draws them again. The guide stands in for the list while the talk is empty, and the typing
 * indicator fills the time between a question and the first piece of its answer.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChatList } from '../chat/ChatList';
import { TypingIndicator } from '../chat/TypingIndicator';
import { ChatStore } from './ChatStore';
import { groundColors } from './chatColors';
import { GuideView } from './GuideView';
import { InputToolbar } from './InputToolbar';
import { MessageCell } from './MessageCell';
import { promptKinds } from './promptKinds';
import { QuickActionBar } from './QuickActionBar';

/** Has texts written for posts, offers, greetings and live streams. */
export const ChatScreen = observer(function ChatScreen({ navigation }: ScreenProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Built inside the initializer, so that a redraw keeps the same store and with it the talk.
  const [store] = useState(() => new ChatStore());
  // React calls the function on the first render only; the guide and the quick actions share the
  // one list it gives.
  const [prompts] = useState(promptKinds);
  // Leaving the screen ends a running question: its request is aborted and its timer cleared. With
  // nothing running, stop does nothing.
  useEffect(() => () => store.stop(), [store]);
  const { messages, isBusy, growing } = store;
  // The store's methods aren't bound, so handing over store.send itself would lose its this.
  const send = (question: string, kind: string) => store.send(question, kind);

  // The list's ownKey is the id of the last question or offered choice. With a question 1, its
  // answer 2 and an offer 3 it is "3"; pieces that only lengthen an answer leave it as it is.
  return (
    <Page>
      <LinearGradient colors={groundColors(theme)} style={StyleSheet.absoluteFill} />
      <NavigationHeaderWithRoute navigationTitleItem={t('aiMarketingTexts')} />
      <DuoContentSafeAreaView duoEdges={[]} style={styles.body}>
        <KeyboardAvoidingView behavior="padding" style={styles.body}>
          <View style={styles.tip}>
            <Text style={styles.tipText}>{t('aiTextTip')}</Text>
            <Touchable
              role="button"
              hitSlop={8}
              style={styles.config}
              onPress={() => navigation.navigate('AI-ConfigScreen')}
            >
              <Text style={styles.configText}>{t('aiTextConfig')}</Text>
            </Touchable>
          </View>
          {messages.length ? (
            <ChatList
              firstKey={String(messages[0].id)}
              ownKey={String(
                messages.findLast(({ isFromSelf, prompt }) => isFromSelf || prompt)?.id,
              )}
            >
              {messages.map((message) => (
                <MessageCell
                  key={message.id}
                  message={message}
                  store={store}
                  isGrowing={message === growing}
                />
              ))}
              {isBusy && !growing ? <TypingIndicator /> : null}
            </ChatList>
          ) : (
            <View style={styles.body}>
              <GuideView prompts={prompts} onSend={send} />
            </View>
          )}
          <QuickActionBar items={prompts} onSelect={(item) => store.offer(item)} />
          <InputToolbar store={store} />
        </KeyboardAvoidingView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The body is transparent because the gradient lies behind it, filling the page.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    body: { flex: 1, backgroundColor: 'transparent' },
    tip: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
    },
    tipText: { ...text.caption, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    config: {
      paddingHorizontal: 10,
      paddingVertical: 4,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: colors.qk_blueColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    configText: { ...text.caption, color: colors.qk_blueColor },
  });
}
