import { useEffect, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import type { TapAreaProps } from './TapAreaProps';

/** The pressed element keeps its click to itself, so it is heard on the way there. */
export function TapArea({ onTap, ref, ...others }: TapAreaProps) {
  const view = useRef<View>(null);
  const latest = useRef(onTap);
  latest.current = onTap;
  useImperativeHandle(ref, () => view.current as View);
  useEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const handle = () => latest.current();
    element.addEventListener('click', handle, true);
    return () => element.removeEventListener('click', handle, true);
  }, []);
  return <View ref={view} {...others} />;
}
