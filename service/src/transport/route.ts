/*
 * Defines what the HTTP routes share: their shape, what an answer gets to work with, and the JSON
 * reply.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Service } from '../service.ts';

export interface Call {
  service: Service;
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
  /** The decoded groups of the route's pattern. */
  parts: string[];
}

export interface Route {
  method: 'GET' | 'POST';
  path: RegExp;
  answer(call: Call): void | Promise<void>;
}

export function sendJson(response: ServerResponse, status: number, record: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' });
  // `undefined` is sent as `null`, since `JSON.stringify` gives no text for it.
  response.end(JSON.stringify(record ?? null));
}
