import { createStackNavigator } from '@react-navigation/stack';
import { useEffect, useState } from 'react';
import { AppStorage } from '../../core/AppStorage';
import { track } from '../../core/usage/track';
import type { Screen } from '../../navigation/ScreenProps';
import { STORAGE_KEY_GUIDE_SEEN } from './AiTryOnConstants';
import { AiTryOnGuideScreen } from './AiTryOnGuideScreen';
import { AiTryOnRecordScreen } from './AiTryOnRecordScreen';
import { AiTryOnSelectScreen } from './AiTryOnSelectScreen';

const Stack = createStackNavigator();

/** Goods for customers to try on. Whoever comes for the first time reads what it is about. */
export function AiTryOnStack() {
  const [first, setFirst] = useState<string>();

  useEffect(() => {
    track('UA_AI_TRY_ON');
    AppStorage.load({ key: STORAGE_KEY_GUIDE_SEEN }).then(
      () => setFirst('AiTryOnSelectScreen'),
      () => setFirst('AiTryOnGuideScreen'),
    );
  }, []);

  if (!first) return null;
  return (
    <Stack.Navigator
      initialRouteName={first}
      screenOptions={{ headerShown: false, cardStyle: { flex: 1 } }}
    >
      <Stack.Screen name="AiTryOnGuideScreen" component={AiTryOnGuideScreen as Screen} />
      <Stack.Screen name="AiTryOnSelectScreen" component={AiTryOnSelectScreen as Screen} />
      <Stack.Screen name="AiTryOnRecordScreen" component={AiTryOnRecordScreen as Screen} />
    </Stack.Navigator>
  );
}
