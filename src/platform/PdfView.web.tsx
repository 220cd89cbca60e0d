const fill = { flex: 1, width: '100%', border: 0, background: '#fff' } as const;

/** A paper, as the browser shows it. */
export function PdfView({ uri }: { uri: string }) {
  return <iframe title={uri} src={uri} style={fill} />;
}
