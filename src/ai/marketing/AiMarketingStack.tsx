/*
 * Puts the chat and its settings page into one header-less navigator and reports the visit when
 * that navigator mounts.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { useEffect } from 'react';
import { track } from '../../core/usage/track';
import type { Screen } from '../../navigation/ScreenProps';
import { ChatScreen } from './ChatScreen';
import { ConfigScreen } from './ConfigScreen';

const Stack = createStackNavigator();

/** Texts for the shop's customers. */
export function AiMarketingStack() {
  // The empty dependency list keeps this to one report per mount, however often the user moves
  // between the two screens.
  useEffect(() => track('UA_DEEPSEEK'), []);
  return (
    <Stack.Navigator screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}>
      <Stack.Screen name="AI-ChatScreen" component={ChatScreen as Screen} />
      <Stack.Screen name="AI-ConfigScreen" component={ConfigScreen as Screen} />
    </Stack.Navigator>
  );
}
