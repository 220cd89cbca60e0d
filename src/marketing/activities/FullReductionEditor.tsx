import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ActivityEditPage, type ActivityEditParams } from './ActivityEditPage';
import { FullReductionEditStore } from './FullReductionEditStore';

export function FullReductionEditor(props: ScreenProps<ActivityEditParams | undefined>) {
  const [store] = useState(() => new FullReductionEditStore(props.route.params));
  return <ActivityEditPage {...props} store={store} />;
}
