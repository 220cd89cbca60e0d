import { Text } from 'react-native';
import { ScreenScale } from '../../theme/ScreenScale';
import { useTheme } from '../../theme/ThemeKit';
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
  const { colors } = useTheme();
  // Without a height of its own, as the words beside it.
  const style = { fontSize: ScreenScale.fontSize(15), color: colors.qk_primaryColor };
  return (
    <NewbieTaskWrapper taskStepKey={taskStepKey} autoDone={autoDone}>
      <Text style={style}>{text}</Text>
    </NewbieTaskWrapper>
  );
}
