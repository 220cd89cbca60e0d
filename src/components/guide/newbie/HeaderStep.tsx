import { Text } from 'react-native';
import { useTheme } from '../../theme/ThemeKit';
import { texts } from '../../theme/texts';
import { NewbieTaskWrapper } from './NewbieTaskWrapper';
import type { ShownStep } from './newbieTaskSteps';

interface Props {
  text: string;
  taskStepKey?: ShownStep;
  /** A press is the whole step. */
  autoDone?: boolean;
}

/** A button in a page's header with which a step of a first job is done. */
export function HeaderStep({ text, taskStepKey, autoDone = false }: Props) {
  const theme = useTheme();
  const style = [texts(theme).value, { color: theme.colors.qk_primaryColor }];
  return (
    <NewbieTaskWrapper taskStepKey={taskStepKey} autoDone={autoDone}>
      <Text style={style}>{text}</Text>
    </NewbieTaskWrapper>
  );
}
