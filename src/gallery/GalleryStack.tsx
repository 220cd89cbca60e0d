/*
 * Wraps an entry in a navigation container of its own, so that components which open screens by
 * route name find them. The entry is the first screen of the stack, and the others are registered
 * beside it from a table of names. SideModalScreen is a transparent modal whose content comes as a
 * function in the route's params. The container fills the shared navigationRef, so code that
 * navigates through that ref reaches this stack too.
 */
import { DefaultTheme, NavigationContainer, useNavigation } from '@react-navigation/native';
import { CardStyleInterpolators, createStackNavigator } from '@react-navigation/stack';
import { type ComponentType, type ReactNode, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { PDFScreen } from '../components/document/PDFScreen';
import { SlideFilterChooseScreen } from '../components/filter/SlideFilterChooseScreen';
import { NewImageBrowserScreen } from '../components/picture/NewImageBrowserScreen';
import { useTheme } from '../components/theme/ThemeKit';
import { CameraScanSettingScreen } from '../devices/scan/CameraScanSettingScreen';
import { CommonScanScreen } from '../devices/scan/CommonScanScreen';
import { TakePhotoScreen } from '../devices/scan/TakePhotoScreen';
import { navigationRef } from '../navigation/navigationRef';

// biome-ignore lint/suspicious/noExplicitAny: the routes are known by name only
type AnyRoute = any;

const Stack = createStackNavigator<AnyRoute>();

/**
 * The keys are the route names, so callers must use exactly these strings. One differs from its
 * component: NewImageBrowserScreen is reached as NewImageBrowerScreen.
 */
const screens: Record<string, AnyRoute> = {
  SlideFilterChooseScreen,
  NewImageBrowerScreen: NewImageBrowserScreen,
  CommonScanScreen,
  CameraScanSettingScreen,
  TakePhotoScreen,
  PDFScreen,
};

/** For entries whose components open screens. */
export function GalleryStack({ children }: { children: ComponentType }) {
  const { colors } = useTheme();
  // Keeps the same theme object between renders until the colors change. Only the background is
  // replaced; the rest of DefaultTheme stays in force.
  const theme = useMemo(() => {
    const background = colors.qk_primaryBackgroundColor;
    return { ...DefaultTheme, colors: { ...DefaultTheme.colors, background } };
  }, [colors]);
  return (
    <NavigationContainer ref={navigationRef as AnyRoute} theme={theme}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="entry" component={children} />
        <Stack.Screen
          name="SideModalScreen"
          component={SidePanel as AnyRoute}
          options={{
            presentation: 'transparentModal',
            cardStyleInterpolator: CardStyleInterpolators.forFadeFromCenter,
          }}
        />
        {Object.entries(screens).map(([name, screen]) => (
          <Stack.Screen key={name} name={name} component={screen} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}

/**
 * The filling Pressable is drawn before the content and so lies beneath it: a press beside the
 * panel goes back.
 */
function SidePanel({
  route,
}: {
  /**
   * A function and not an element, so the content receives this screen's navigation object and can
   * close the panel itself.
   */
  route: { params: { renderContent(navigation: unknown): ReactNode } };
}) {
  const navigation = useNavigation();
  return (
    <View style={styles.side}>
      <Pressable style={StyleSheet.absoluteFill} onPress={() => navigation.goBack()} />
      {route.params.renderContent(navigation)}
    </View>
  );
}

/**
 * The row with flex-end pushes the panel to the right edge. The last two digits of the color are
 * its opacity: 0x7A is 122 of 255, about 48 %, so the screen below shines through.
 */
const styles = StyleSheet.create({
  side: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end', backgroundColor: '#0000007A' },
});
