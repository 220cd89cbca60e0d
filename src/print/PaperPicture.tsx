import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { parse, SvgAst, type XmlAST } from 'react-native-svg';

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

const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"' };

const readSigns = (text: string) =>
  text
    .replace(/&#x([\da-f]+);/gi, (_all, code) => String.fromCodePoint(Number.parseInt(code, 16)))
    .replace(/&#(\d+);/g, (_all, code) => String.fromCodePoint(Number(code)))
    .replace(/&(\w+);/g, (all, name) => SIGNS[name] ?? all);

/** The library draws "&amp;" as it is written. */
function withSigns(part: XmlAST): XmlAST {
  const children = part.children.map((child) =>
    typeof child === 'string' ? readSigns(child) : withSigns(child),
  );
  return Object.assign(part, { children });
}

/** A receipt as the printer draws it: white in the dark, too. */
export function PaperPicture({ svg, width: most }: Props) {
  const paper = sizeOf(svg);
  const width = Math.min(most - 2 * MARGIN, paper.width);
  const ast = useMemo(() => parse(svg, withSigns), [svg]);
  return (
    <View style={styles.paper}>
      <SvgAst ast={ast} override={{ width, height: (width * paper.height) / paper.width }} />
    </View>
  );
}

const MARGIN = 8;

const styles = StyleSheet.create({ paper: { padding: MARGIN, backgroundColor: 'white' } });
