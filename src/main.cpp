#include <cstdio>
int main() { std::puts("squad"); }
