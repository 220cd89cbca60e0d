import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef } from 'react';
import type { StyleProp, View, ViewStyle } from 'react-native';
import { TapArea } from '../../../platform/TapArea';
import { NewbieBubble } from './NewbieBubble';
import { NewbieTaskManager } from './NewbieTaskManager';
import type { ShownStep } from './newbieTaskSteps';

interface Props {
  /** Lists give one to their first row only; without it nothing is shown. */
  taskStepKey?: ShownStep;
  /** The bubble stands above the element; otherwise wherever there is room. */
  isAbove?: boolean;
  /** A press is the whole step. What has to succeed first is reported by its screen. */
  autoDone?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The element with which a step of a first job is done: while it is due, a bubble points there. */
export const NewbieTaskWrapper = observer(function NewbieTaskWrapper(props: Props) {
  const { taskStepKey, isAbove, autoDone = true, style, children } = props;
  const element = useRef<View>(null);
  const manager = NewbieTaskManager.shared();
  const isDue = taskStepKey && manager.isDue(taskStepKey);

  return (
    <TapArea
      ref={element}
      style={style}
      onTap={() => taskStepKey && autoDone && manager.report(taskStepKey)}
    >
      {children}
      {isDue ? <NewbieBubble step={taskStepKey} element={element} isAbove={isAbove} /> : null}
    </TapArea>
  );
});
