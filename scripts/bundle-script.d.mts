/**
 * Types the JavaScript module for TypeScript callers. The promise gives the bundle's path, not its
 * code.
 */
export function bundleScript(input: string, footer?: string): Promise<string>;
