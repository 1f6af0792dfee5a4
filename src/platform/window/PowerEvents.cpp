#include "window/PowerEvents.h"

#include <gio/gio.h>
#include <gio/gunixfdlist.h>
#include <unistd.h>

namespace {

constexpr const char* Service = "org.freedesktop.login1";
constexpr const char* Object = "/org/freedesktop/login1";
constexpr const char* Manager = "org.freedesktop.login1.Manager";

template <typename T>
struct Unref {
    void operator()(T* object) const { g_object_unref(object); }
};

}  // namespace

struct PowerEvents::State {
    Handler handler;
    std::unique_ptr<GMainContext, decltype(&g_main_context_unref)> context{g_main_context_new(), g_main_context_unref};
    std::unique_ptr<GCancellable, Unref<GCancellable>> ended{g_cancellable_new()};
    std::unique_ptr<GDBusConnection, Unref<GDBusConnection>> bus;
    guint subscription = 0;
    bool holdOff = false;
    int lock = -1;  ///< Sleep is held off for as long as this descriptor is open.

    ~State();
    void Subscribe();
    void AskForLock();
    void DropLock();
};

namespace {

using State = PowerEvents::State;

void OnSignal(GDBusConnection*, const char*, const char*, const char*, const char*, GVariant* parameters, gpointer to) {
    gboolean sleeps = FALSE;
    g_variant_get(parameters, "(b)", &sleeps);
    static_cast<State*>(to)->handler(sleeps != FALSE);
}

void OnLock(GObject* source, GAsyncResult* result, gpointer to) {
    GUnixFDList* descriptors = nullptr;
    GVariant* const reply =
        g_dbus_connection_call_with_unix_fd_list_finish(G_DBUS_CONNECTION(source), &descriptors, result, nullptr);
    if (reply == nullptr) {
        return;  // refused, or the game has ended: then `to` is gone
    }
    auto& state = *static_cast<State*>(to);
    state.DropLock();
    state.lock = descriptors != nullptr ? g_unix_fd_list_get(descriptors, 0, nullptr) : -1;
    if (!state.holdOff) {
        state.DropLock();
    }
    g_clear_object(&descriptors);
    g_variant_unref(reply);
}

void OnBus(GObject*, GAsyncResult* result, gpointer to) {
    GDBusConnection* const bus = g_bus_get_finish(result, nullptr);
    if (bus != nullptr) {
        auto& state = *static_cast<State*>(to);
        state.bus.reset(bus);
        state.Subscribe();
    }
}

}  // namespace

void PowerEvents::State::Subscribe() {
    subscription = g_dbus_connection_signal_subscribe(bus.get(), Service, Manager, "PrepareForSleep", Object, nullptr,
                                                      G_DBUS_SIGNAL_FLAGS_NONE, OnSignal, this, nullptr);
    if (holdOff) {
        AskForLock();
    }
}

void PowerEvents::State::AskForLock() {
    g_dbus_connection_call_with_unix_fd_list(bus.get(), Service, Object, Manager, "Inhibit",
                                             g_variant_new("(ssss)", "sleep", "Kestrova", "A game is running", "block"),
                                             G_VARIANT_TYPE("(h)"), G_DBUS_CALL_FLAGS_NONE, -1, nullptr, ended.get(),
                                             OnLock, this);
}

void PowerEvents::State::DropLock() {
    if (lock >= 0) {
        close(lock);
        lock = -1;
    }
}

PowerEvents::State::~State() {
    g_cancellable_cancel(ended.get());
    if (bus != nullptr) {
        g_dbus_connection_signal_unsubscribe(bus.get(), subscription);
    }
    while (g_main_context_iteration(context.get(), FALSE)) {
    }
    DropLock();
}

PowerEvents::PowerEvents(Handler handler) : m_state(std::make_unique<State>()) {
    m_state->handler = std::move(handler);
    g_main_context_push_thread_default(m_state->context.get());
    g_bus_get(G_BUS_TYPE_SYSTEM, m_state->ended.get(), OnBus, m_state.get());
    g_main_context_pop_thread_default(m_state->context.get());
}

PowerEvents::~PowerEvents() = default;

void PowerEvents::Serve() {
    g_main_context_push_thread_default(m_state->context.get());
    while (g_main_context_iteration(m_state->context.get(), FALSE)) {
    }
    g_main_context_pop_thread_default(m_state->context.get());
}

void PowerEvents::HoldOffSleep(bool hold) {
    if (hold == m_state->holdOff) {
        return;
    }
    m_state->holdOff = hold;
    if (!hold) {
        m_state->DropLock();
    } else if (m_state->bus != nullptr) {
        g_main_context_push_thread_default(m_state->context.get());
        m_state->AskForLock();
        g_main_context_pop_thread_default(m_state->context.get());
    }
}
