import { type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { SvgXml } from 'react-native-svg';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

/** So much stays for the text of a tap at the right edge. */
const ROOM = 120;

export interface EchartsHandle {
  /** Takes a chart as JSON text and draws it. */
  postMessage(option: string): void;
}

interface Props {
  /** The view can take a chart. */
  onload?: () => void;
  webRef?: Ref<EchartsHandle>;
  style?: StyleProp<ViewStyle>;
}

/** A chart. What it shows is posted through its reference once it is ready. */
export function EchartsView({ onload, webRef, style }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const color = theme.colors.qk_secondaryInfoColor;
  const [charts, setCharts] = useState<typeof import('./drawChart')>();
  const [told, setTold] = useState<{ text: string; left: number; top: number }>();
  const [option, setOption] = useState<Record<string, unknown>>();
  const [size, setSize] = useState({ width: 0, height: 0 });
  const pressed = useRef<[number, number]>([0, 0]);
  const latestOnload = useRef(onload);
  latestOnload.current = onload;
  useImperativeHandle(webRef, () => ({ postMessage: (text) => show(JSON.parse(text)) }));

  useEffect(() => {
    let isShown = true;
    import('./drawChart').then((module) => {
      if (!isShown) return;
      setCharts(module);
      latestOnload.current?.();
    });
    return () => {
      isShown = false;
    };
  }, []);

  function show(drawn: Record<string, unknown>) {
    setOption(drawn);
    setTold(undefined);
  }

  const { width, height } = size;
  const picture = useMemo(
    () =>
      charts && option && width && height ? charts.drawChart(option, width, height, color) : '',
    [charts, option, width, height, color],
  );

  /** In browsers the end of a press doesn't know its place. */
  function notePlace({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) {
    pressed.current = [locationX, locationY];
  }

  /** A tap on a part of the chart tells what it stands for, the next one beside it ends that. */
  function tell() {
    const [x, y] = pressed.current;
    const text = option && charts?.readChart(option, [width, height], [x, y]);
    setTold(text ? { text, left: Math.min(x, width - ROOM), top: Math.max(0, y - 40) } : undefined);
  }

  return (
    <View style={style} onLayout={(event) => setSize(event.nativeEvent.layout)}>
      {picture ? (
        <Pressable
          disabled={!option?.tooltip}
          accessible={false}
          focusable={false}
          onPressIn={notePlace}
          onPress={tell}
        >
          <SvgXml xml={picture} width={width} height={height} pointerEvents="none" />
        </Pressable>
      ) : null}
      {told ? (
        <Text style={[styles.told, { left: told.left, top: told.top }]} aria-live="polite">
          {told.text}
        </Text>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    told: {
      ...texts(theme).note,
      position: 'absolute',
      paddingHorizontal: 8,
      paddingVertical: 4,
      borderRadius: 4,
      overflow: 'hidden',
      color: '#fff',
      backgroundColor: '#333333dd',
    },
  });
}
