import { IconFont } from '../icons/IconFont';
import { useTheme } from '../theme/ThemeKit';

/** A round badge with the number of a step: one, two or three. */
export function StepNumber({ step }: { step: number }) {
  const { qk_primaryColor } = useTheme().colors;
  const name = step === 1 ? 'one' : step === 2 ? 'two' : 'three';
  return (
    <IconFont
      name={name}
      size={24}
      color={qk_primaryColor}
      circle
      viewSize={40}
      backgroundColor={`${qk_primaryColor}1A`}
    />
  );
}
