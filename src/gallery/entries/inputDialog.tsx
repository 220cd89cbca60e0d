/*
 * Demonstrates editing a value through a dialog that is a screen of its own. Points holds the
 * value and opens the dialog with its texts, its rules and a callback as route parameters; the
 * callback is the state setter, so an accepted value shows up on the page below.
 */
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import { createStackNavigator, type StackNavigationProp } from '@react-navigation/stack';
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { type InputDialogParams, InputDialogScreen } from '../../components/popup/InputDialog';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';
import { Section } from '../Section';

/**
 * Points takes no parameters, whereas the dialog cannot be opened without its own; the type makes
 * navigate check this.
 */
type Routes = { Points: undefined; InputDialogScreen: InputDialogParams };

/**
 * Created once at module level. A navigator made during render would be a new component type each
 * time and would remount its screens, losing the points.
 */
const Stack = createStackNavigator<Routes>();

function Points() {
  const { colors } = useTheme();
  const navigation = useNavigation<StackNavigationProp<Routes>>();
  // Kept as a string, like the text the dialog edits. The rule passed below accepts digits alone:
  // "12" matches, while "1.5", "-3" and an empty text do not.
  const [points, setPoints] = useState('120');
  return (
    <Section title="InputDialog">
      <Pressable
        role="button"
        onPress={() =>
          navigation.navigate('InputDialogScreen', {
            title: '修改积分',
            previousValue: `原积分 ${points}`,
            placeholder: '请输入积分',
            unit: '分',
            keyboardType: 'numeric',
            rules: [{ pattern: /^\d+$/, message: '请输入整数', validateEmpty: true }],
            onValueChange: setPoints,
          })
        }
      >
        <Text
          style={{ fontSize: ScreenScale.fontSize(15), color: colors.qk_primaryInfoColor }}
        >{`积分 ${points}`}</Text>
      </Pressable>
    </Section>
  );
}

export default function InputDialogEntry() {
  const { colors } = useTheme();
  // Serves as the default for both screens. The dialog replaces it with half-transparent black,
  // and together with the transparent modal presentation this keeps the points visible behind it.
  const cardStyle = { backgroundColor: colors.qk_primaryBackgroundColor };
  return (
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false, cardStyle }}>
        <Stack.Screen name="Points" component={Points} />
        <Stack.Screen
          name="InputDialogScreen"
          component={InputDialogScreen}
          options={{
            presentation: 'transparentModal',
            animation: 'fade',
            cardStyle: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
          }}
        />
      </Stack.Navigator>
    </NavigationContainer>
  );
}
