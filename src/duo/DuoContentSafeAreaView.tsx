import { View, type ViewProps } from 'react-native';
import { type Edge, SafeAreaView, useSafeAreaInsets } from 'react-native-safe-area-context';
import { applySelectedInsets, type InsetMode } from './applySelectedInsets';
import { useDuoDisplay } from './useDuoDisplay';
import { usePageStyle } from './usePageStyle';

interface Props extends ViewProps {
  /** The edges to keep clear where several panes share the window. */
  duoEdges?: Edge[];
  /** Adds the insets to the view's own spacing there, so that its content is never built anew. */
  stableDuoContent?: boolean;
  mode?: InsetMode;
}

// The header covers the status bar itself.
const phoneEdges: Edge[] = ['left', 'right', 'bottom'];

/**
 * Keeps a screen's content clear of the device's rounded corners and gesture bar. Without a style of
 * its own it fills its place as a `Page` does.
 */
export function DuoContentSafeAreaView(props: Props) {
  const page = usePageStyle();
  const { duoEdges = ['bottom'], stableDuoContent, style = page, ...rest } = props;
  const others = { ...rest, style };
  const { isDuoDevice } = useDuoDisplay();
  if (!isDuoDevice) return <SafeAreaView {...others} edges={phoneEdges} />;
  if (stableDuoContent) return <StableDuoContentView {...others} edges={duoEdges} />;
  if (!duoEdges.length) return <View {...others} />;
  return <SafeAreaView {...others} edges={duoEdges} />;
}

interface InsetOptions {
  edges: Edge[];
  mode?: InsetMode;
}

function StableDuoContentView({ edges, mode, style, ...others }: ViewProps & InsetOptions) {
  const insets = useSafeAreaInsets();
  return <View {...others} style={applySelectedInsets(style, insets, edges, mode)} />;
}
