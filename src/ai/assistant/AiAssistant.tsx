/*
 * Wraps the chat screen in its own navigator and gives the views below it one assistant store
 * through the context.
 */
import { CardStyleInterpolators, createStackNavigator } from '@react-navigation/stack';
import { useState } from 'react';
import { useTheme } from '../../components/theme/ThemeKit';
import { palette } from '../chat/palette';
import { AssistantChatScreen } from './AssistantChatScreen';
import { AssistantContext } from './AssistantContext';
import { AssistantStore } from './AssistantStore';

const Stack = createStackNavigator<{ AssistantChatScreen: undefined }>();

/** The assistant's window: what was said in it is forgotten here when it closes. */
export function AiAssistant() {
  // The initializer runs once per mounted window, so renders keep the same store and a window
  // opened later starts with a new one. Calling the constructor directly in useState would build a
  // store at each render.
  const [store] = useState(() => new AssistantStore());
  const { bg } = palette(useTheme());
  return (
    <AssistantContext value={{ store }}>
      <Stack.Navigator
        screenOptions={{
          headerShown: false,
          cardOverlayEnabled: false,
          cardStyle: { flex: 1, backgroundColor: bg },
          cardStyleInterpolator: CardStyleInterpolators.forHorizontalIOS,
        }}
      >
        <Stack.Screen name="AssistantChatScreen" component={AssistantChatScreen} />
      </Stack.Navigator>
    </AssistantContext>
  );
}
