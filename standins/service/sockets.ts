// WebSocket endpoints on the service's own port.
import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import type { User } from './world.ts';

/** `user` owns the access token in the URL's `?token=`; without one the endpoint authenticates by itself. */
type Connected = (socket: WebSocket, user: User | undefined) => void;

export class Sockets {
  private readonly endpoints = new Map<string, Connected>();
  private readonly server = new WebSocketServer({ noServer: true });

  on(path: string, connected: Connected): void {
    this.endpoints.set(path, connected);
  }

  listen(server: Server, userOf: (token: string) => User | undefined): void {
    server.on('upgrade', (request, socket, head) => {
      const url = new URL(request.url ?? '/', 'http://service');
      const connected = this.endpoints.get(url.pathname);
      if (!connected) return socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
      this.server.handleUpgrade(request, socket, head, (webSocket) => {
        connected(webSocket, userOf(url.searchParams.get('token') ?? ''));
      });
    });
  }

  close(): void {
    for (const client of this.server.clients) client.terminate();
  }
}
