/*
 * Draws a picture as a plain `img`, taking the props of React Native's `Image`. Sources become
 * addresses, the default source lies behind as a background until the picture has loaded, and the
 * caller's style is applied last, so it can override the rest.
 */
import { Asset } from 'expo-asset';
import type { CSSProperties } from 'react';
import { type ImageProps, type ImageSourcePropType, StyleSheet } from 'react-native';

/**
 * Modes without an entry, such as `repeat`, fall back to `cover`.
 */
const fits: Record<string, CSSProperties['objectFit']> = {
  contain: 'contain',
  stretch: 'fill',
  center: 'scale-down',
};

function addressOf(source: ImageSourcePropType | undefined): string | undefined {
  // A bundled picture is only a number, which `expo-asset` resolves to its address.
  if (typeof source === 'number') return Asset.fromModule(source).uri;
  // Of a list of sources the first one counts.
  return [source].flat()[0]?.uri;
}

/**
 * One element for one picture. The library's own view needs three and measures them, which long
 * lists of goods feel.
 */
export function Picture(props: ImageProps) {
  const { source, defaultSource, resizeMode = 'cover', accessibilityLabel = '' } = props;
  // It is also the element's key: a new address makes a new `img`, which brings back the
  // placeholder that `onLoad` had removed.
  const address = addressOf(source);
  const placeholder = addressOf(defaultSource);
  return (
    <img
      key={address}
      src={address}
      alt={accessibilityLabel}
      draggable={false}
      decoding="async"
      style={{
        display: 'block',
        objectFit: fits[resizeMode] ?? 'cover',
        backgroundImage: placeholder && `url("${placeholder}")`,
        backgroundSize: 'cover',
        ...(StyleSheet.flatten(props.style) as CSSProperties),
      }}
      onLoad={({ currentTarget }) => {
        // It would show through transparent pictures.
        currentTarget.style.backgroundImage = 'none';
      }}
      onError={() =>
        props.onError?.({ nativeEvent: { error: `Failed to load ${address}` } } as never)
      }
    />
  );
}
