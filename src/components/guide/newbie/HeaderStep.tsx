import { Text } from 'react-native';
import { useTheme } from '../../theme/ThemeKit';
import { texts } from '../../theme/texts';
import { NewbieTaskWrapper } from './NewbieTaskWrapper';
import type { ShownStep } from './newbieTaskSteps';

interface Props {
  text: string;
  taskStepKey: ShownStep;
  color?: string;
}

/** A button in a page's header that ends a first job, once what it does has succeeded. */
export function HeaderStep({ text, taskStepKey, color }: Props) {
  const style = texts(useTheme()).value;
  return (
    <NewbieTaskWrapper taskStepKey={taskStepKey} autoDone={false}>
      <Text style={[style, color !== undefined && { color }]}>{text}</Text>
    </NewbieTaskWrapper>
  );
}
