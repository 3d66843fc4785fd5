import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));

/** In the mode "standins" the pages talk to the chat and voice stand-ins; no shipped bundle holds them. */
const standins = [
  { find: '@tencentcloud/lite-chat/professional', replacement: path('./standins/chat/sdk.ts') },
  { find: 'trtc-sdk-v5', replacement: path('./standins/voice/sdk.ts') },
];

export default defineConfig(({ mode }) => ({
  root: 'ui/app',
  publicDir: path('./resources'),
  plugins: [react(), tailwindcss()],
  resolve: { alias: mode === 'standins' ? standins : [] },
  build: {
    outDir: path('./dist/pages'),
    emptyOutDir: true,
    sourcemap: true,
    target: 'chrome140',
    chunkSizeWarningLimit: 2000,
    reportCompressedSize: false,
  },
}));
