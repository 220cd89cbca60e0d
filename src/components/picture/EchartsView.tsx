import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { SvgXml } from 'react-native-svg';
import type { drawChart as DrawChart } from './drawChart';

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
  const [drawChart, setDrawChart] = useState<typeof DrawChart>();
  const [option, setOption] = useState<Record<string, unknown>>();
  const [size, setSize] = useState({ width: 0, height: 0 });
  const latestOnload = useRef(onload);
  latestOnload.current = onload;
  useImperativeHandle(webRef, () => ({ postMessage: (text) => setOption(JSON.parse(text)) }));

  useEffect(() => {
    let isShown = true;
    import('./drawChart').then((module) => {
      if (!isShown) return;
      setDrawChart(() => module.drawChart);
      latestOnload.current?.();
    });
    return () => {
      isShown = false;
    };
  }, []);

  const { width, height } = size;
  const canDraw = drawChart && option && width > 0 && height > 0;
  return (
    <View style={style} onLayout={(event) => setSize(event.nativeEvent.layout)}>
      {canDraw ? (
        <SvgXml xml={drawChart(option, width, height)} width={width} height={height} />
      ) : null}
    </View>
  );
}
