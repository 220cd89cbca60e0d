import { View } from 'react-native';

interface Props {
  width?: number;
  height?: number;
  color?: string;
}

export function SizeBox({ width = 0, height = 0, color = 'transparent' }: Props) {
  return <View style={{ width, height, backgroundColor: color }} />;
}
