/*
 * Turns Markdown into native views in two steps: the parser makes a list of blocks, and each block
 * is drawn by its kind, with its spans as nested texts. While the text grows it is first trimmed
 * of half-written signs, then parsed again from the start on each change; the memo around a block
 * compares contents, so that blocks which came out the same aren't drawn again. Quotes draw their
 * inner blocks through the same component, and a pressed link goes out through onLink with its
 * address.
 */
import { memo, useMemo } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { MONO } from '../../platform/monospace';
import { palette } from './palette';
import { type Block, parseMarkdown, type Span, soFar } from './parseMarkdown';

interface Props {
  /** Markdown. */
  text: string;
  /** More of it is on its way. */
  isGrowing?: boolean;
  /**
   * Keep the same function between renders: blocks compare it by identity, and a new one makes all
   * of them draw again.
   */
  onLink: (address: string) => void;
}

/** An answer with headings, lists, tables, code and links. */
export const MarkdownView = memo(function MarkdownView({ text, isGrowing, onLink }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const blocks = useMemo(() => parseMarkdown(isGrowing ? soFar(text) : text), [text, isGrowing]);
  return (
    <View style={styles.blocks}>
      {blocks.map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: blocks only come at the end
        <BlockView key={index} block={block} onLink={onLink} />
      ))}
    </View>
  );
});

interface BlockProps {
  /**
   * Parsing makes new objects each time, so this is compared by its JSON instead of by identity.
   */
  block: Block;
  onLink: Props['onLink'];
}

/** While a text grows, only its last block is drawn anew. */
const BlockView = memo(
  function BlockView({ block, onLink }: BlockProps) {
    const styles = withPropsStyles(useTheme(), getStyles);
    const line = (spans: Span[]) => <Spans spans={spans} onLink={onLink} />;
    switch (block.kind) {
      // The parser caps the level at 3, which is as many heading styles as there are; a higher cap
      // would need more styles.
      case 'heading':
        return (
          <Text
            role="heading"
            selectable
            style={[styles.text, styles[`heading${block.level}` as 'heading1']]}
          >
            {line(block.spans)}
          </Text>
        );
      // Each depth moves the item 18 to the right, so depth 2 starts at 36. Wrapped lines stay
      // clear of the marker because the text has a column of its own.
      case 'item':
        return (
          <View style={[styles.item, { marginLeft: block.depth * 18 }]}>
            <Text style={[styles.text, styles.marker]}>{block.marker}</Text>
            <Text selectable style={[styles.text, styles.itemText]}>
              {line(block.spans)}
            </Text>
          </View>
        );
      case 'quote':
        return (
          <View style={styles.quote}>
            {block.blocks.map((inner, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: blocks only come at the end
              <BlockView key={index} block={inner} onLink={onLink} />
            ))}
          </View>
        );
      // Long lines of code scroll sideways instead of wrapping, which keeps their indentation
      // readable.
      case 'code':
        return (
          <ScrollView horizontal style={styles.code} contentContainerStyle={styles.codeContent}>
            <Text selectable style={styles.codeText}>
              {block.text}
            </Text>
          </ScrollView>
        );
      case 'rule':
        return <View style={styles.rule} />;
      case 'table':
        return <Table {...block} onLink={onLink} />;
      // Paragraphs end up here, the one kind without a case above.
      default:
        return (
          <Text selectable style={styles.text}>
            {line(block.spans)}
          </Text>
        );
    }
  },
  (before, now) =>
    before.onLink === now.onLink && JSON.stringify(before.block) === JSON.stringify(now.block),
);

function Spans({ spans, onLink }: { spans: Span[]; onLink: Props['onLink'] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return spans.map(({ text, bold, italic, struck, code, link }, index) => {
    const style = [
      bold && styles.bold,
      italic && styles.italic,
      struck && styles.struck,
      code && styles.inlineCode,
      link && styles.link,
    ];
    // Without a link this is undefined, and spreading it adds neither a role nor a press handler.
    const press = link && { role: 'link' as const, onPress: () => onLink(link) };
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: spans only come at the end
      <Text key={index} style={style} {...press}>
        {text}
      </Text>
    );
  });
}

/**
 * What a column's width starts from: a cell's width includes its padding, which takes 20 of this,
 * 10 on either side.
 */
const SIDES = 24;
const NARROWEST = 56;
/**
 * Longer texts wrap within their cell.
 */
const WIDEST = 200;

/** Letters of Chinese are twice as wide as others. */
const widthOf = (spans: Span[]) =>
  [...spans.map(({ text }) => text).join('')].reduce(
    (width, letter) => width + ScreenScale.fontSize((letter.codePointAt(0) ?? 0) > 0x2e80 ? 14 : 8),
    SIDES,
  );

type TableProps = Omit<Extract<Block, { kind: 'table' }>, 'kind'> & Pick<Props, 'onLink'>;

/** Wider than the screen, it moves sideways by itself. */
function Table({ head, rows, isRight, onLink }: TableProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Columns are counted from the head: a shorter row gets empty cells, and cells beyond the head
  // aren't drawn.
  const widths = head.map((_title, column) => {
    // With an unscaled font, 昨天 comes to 24 + 2 × 14 = 52 and is raised to 56, while twenty such
    // letters come to 304 and are held to 200.
    const widest = Math.max(...[head, ...rows].map((cells) => widthOf(cells[column] ?? [])));
    return Math.min(Math.max(widest, NARROWEST), WIDEST);
  });
  return (
    <ScrollView horizontal style={styles.tableBox}>
      <View role="table" style={styles.table}>
        {[head, ...rows].map((cells, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows only come at the end
          <View key={row} role="row" style={[styles.row, row === 0 ? styles.head : styles.nextRow]}>
            {widths.map((width, column) => (
              <View
                // biome-ignore lint/suspicious/noArrayIndexKey: columns keep their places
                key={column}
                role={row ? 'cell' : 'columnheader'}
                style={[styles.cell, column > 0 && styles.nextCell, { width }]}
              >
                <Text
                  selectable
                  style={[
                    styles.cellText,
                    row === 0 && styles.bold,
                    isRight[column] && styles.right,
                  ]}
                >
                  <Spans spans={cells[column] ?? []} onLink={onLink} />
                </Text>
              </View>
            ))}
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

/**
 * The sideways scrolling boxes, code and tableBox, set flexGrow to 0 so that they take the height
 * of their content instead of growing into free space. The item's negative margin narrows the gap
 * between two neighbouring items from 10 to 6, as each gives up 2.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  const line = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    blocks: { gap: 10 },
    text: { fontSize: size(15), lineHeight: size(23), color: colors.text },
    heading1: { fontSize: size(20), lineHeight: size(28), fontWeight: '700' },
    heading2: { fontSize: size(18), lineHeight: size(26), fontWeight: '700' },
    heading3: { fontSize: size(16), lineHeight: size(24), fontWeight: '600' },
    bold: { fontWeight: '600' },
    italic: { fontStyle: 'italic' },
    struck: { textDecorationLine: 'line-through' },
    link: { color: colors.primary, textDecorationLine: 'underline' },
    inlineCode: { fontFamily: MONO, fontSize: size(13), backgroundColor: colors.fill },
    item: { flexDirection: 'row', gap: 8, marginVertical: -2 },
    marker: { minWidth: 12, color: colors.primary },
    itemText: { flex: 1 },
    quote: {
      gap: 8,
      paddingLeft: 12,
      borderLeftWidth: 3,
      borderLeftColor: colors.primarySoftBorder,
    },
    code: { flexGrow: 0, borderRadius: 8, backgroundColor: colors.fill },
    codeContent: { padding: 12 },
    codeText: {
      fontFamily: MONO,
      fontSize: size(13),
      lineHeight: size(20),
      color: colors.textSecondary,
    },
    rule: { height: line, marginVertical: 4, backgroundColor: colors.border },
    tableBox: { flexGrow: 0 },
    table: {
      borderWidth: line,
      borderRadius: 8,
      overflow: 'hidden',
      borderColor: colors.border,
      backgroundColor: colors.surface,
    },
    row: { flexDirection: 'row' },
    head: { backgroundColor: colors.fillSoft },
    nextRow: { borderTopWidth: line, borderTopColor: colors.border },
    cell: { paddingHorizontal: 10, paddingVertical: 8 },
    nextCell: { borderLeftWidth: line, borderLeftColor: colors.border },
    right: { textAlign: 'right' },
    cellText: { fontSize: size(14), lineHeight: size(20), color: colors.text },
  });
}
