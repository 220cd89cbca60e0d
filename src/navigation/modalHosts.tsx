import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { MenuScreen } from './MenuScreen';
import type { Screen, ScreenProps } from './ScreenProps';

type Navigation = ScreenProps['navigation'];

interface HostParams {
  /** Draws the panel; it closes itself with `navigation.goBack()`. */
  renderContent?: (navigation: Navigation) => ReactNode;
  contentStyle?: StyleProp<ViewStyle>;
}

interface ModalParams extends HostParams {
  clickMaskDisable?: boolean;
}

/** A sheet at the bottom, as a route: the back button closes it. */
function ModalScreen({ navigation, route }: ScreenProps<ModalParams | undefined>) {
  const { renderContent, contentStyle, clickMaskDisable } = route.params ?? {};
  return (
    <View style={[styles.bottom, contentStyle]}>
      {!clickMaskDisable && (
        <DebouncedTouchable
          style={StyleSheet.absoluteFill}
          activeOpacity={1}
          onPress={() => navigation.goBack()}
        />
      )}
      {renderContent?.(navigation)}
    </View>
  );
}

/** A panel at the right edge. */
function SideModalScreen({ navigation, route }: ScreenProps<HostParams | undefined>) {
  return (
    <View style={styles.right}>
      <Pressable style={StyleSheet.absoluteFill} onPress={() => navigation.goBack()} />
      {route.params?.renderContent?.(navigation)}
    </View>
  );
}

/** Content that covers the whole screen and dims nothing by itself. */
function FullModalScreen({ navigation, route }: ScreenProps<HostParams | undefined>) {
  const { renderContent, contentStyle } = route.params ?? {};
  return <View style={[styles.full, contentStyle]}>{renderContent?.(navigation)}</View>;
}

const styles = StyleSheet.create({
  full: { flex: 1 },
  bottom: { flex: 1, justifyContent: 'flex-end' },
  right: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end' },
});

function over(backgroundColor: string): StackNavigationOptions {
  return {
    presentation: 'transparentModal',
    animation: 'fade',
    gestureEnabled: false,
    // Otherwise a browser lets a long panel grow beyond the window, with its buttons.
    cardStyle: { flex: 1, backgroundColor },
  };
}

/** Routes through which any screen shows a panel of its own. */
export const modalHosts: Record<string, { screen: Screen; options: StackNavigationOptions }> = {
  ModalScreen: { screen: ModalScreen, options: over('#0000007A') },
  SideModalScreen: { screen: SideModalScreen, options: over('#0000007A') },
  FullModalScreen: { screen: FullModalScreen, options: over('transparent') },
  MenuScreen: { screen: MenuScreen, options: over('transparent') },
};
