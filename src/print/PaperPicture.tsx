import { StyleSheet, View } from 'react-native';
import { SvgXml } from 'react-native-svg';

interface Props {
  svg: string;
  /** It is no wider, and no wider than the paper itself. */
  width: number;
}

/** The paper's own measures, from its first tag. */
function sizeOf(svg: string) {
  const [, width = 384, height = 384] = /width="(\d+)(?:px)?" height="(\d+)/.exec(svg) ?? [];
  return { width: Number(width), height: Number(height) };
}

/** A receipt as the printer draws it: white in the dark, too. */
export function PaperPicture({ svg, width: most }: Props) {
  const paper = sizeOf(svg);
  const width = Math.min(most - 2 * MARGIN, paper.width);
  return (
    <View style={styles.paper}>
      <SvgXml xml={svg} width={width} height={(width * paper.height) / paper.width} />
    </View>
  );
}

const MARGIN = 8;

const styles = StyleSheet.create({ paper: { padding: MARGIN, backgroundColor: 'white' } });
