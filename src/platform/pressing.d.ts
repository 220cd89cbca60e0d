// biome-ignore lint/suspicious/noReactNativeDeepImports: its own types leave this class out
declare module 'react-native/Libraries/Pressability/Pressability' {
  import type { GestureResponderEvent } from 'react-native';

  interface Handlers {
    onPress?: ((event: GestureResponderEvent) => unknown) | null;
  }

  export default class Pressing {
    configure(config: Handlers): void;
  }
}
