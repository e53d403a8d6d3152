// Files that the build carries as texts.

declare module '*.css' {
  const text: string;
  export default text;
}

declare module '*.png' {
  const dataAddress: string;
  export default dataAddress;
}

declare module 'bundled:*' {
  const text: string;
  export default text;
}
