const fill = { flex: 1, width: '100%', border: 0, background: '#fff' } as const;

export function WebPage({ url }: { url: string }) {
  return <iframe title={url} src={url} style={fill} />;
}
